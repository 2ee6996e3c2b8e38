/*
 * Sends a short pulse round a feedback line and gives the result out twice, a bright part added to
 * the spring and a low part for the room. strike() makes no sound itself; it sets up what
 * process() then plays.
 */
#include "effects/reverb/springs/TankKick.h"

#include "effects/reverb/springs/ReducedRate.h"

void TankKick::onSampleRateChanged() noexcept {
    m_crash.designLowPass(0.0f, ReducedRate::designHz(7000.0f), 0.7f);
    m_boom.designLowPass(0.0f, ReducedRate::designHz(250.0f), 0.7f);
}

void TankKick::clear() noexcept {
    m_line.clear();
    m_frame = kRingingFrames;
    m_last = 0.0f;
}

void TankKick::strike(int32_t bounce) noexcept {
    m_frame = 0;
    m_bounce = bounce;
    // The feedback lies between 0.3 and 0.6, the gain between 0.7 and 2 before its sign is drawn.
    m_feedback = 0.3f * draw() + 0.3f;
    m_gain = 1.3f * draw() + 0.7f;
    if (draw() > 0.5f) m_gain = -m_gain;
}

void TankKick::process(std::span<float> spring, std::span<float> boom) noexcept {
    constexpr float kLevel = 0.1f;  // the hardest stays below full scale
    constexpr float kThump[] = {0.2f, 0.8f, 1.6f, 0.8f, 0.2f, -0.2f, -0.6f, -0.2f};
    for (std::size_t i = 0; i < spring.size(); ++i, ++m_frame) {
        const float thump = m_frame < std::ssize(kThump) ? kLevel * m_gain * kThump[m_frame] : 0.0f;
        m_line.write(thump + m_feedback * m_last);
        // This goes back into the line one sample later, so a round trip takes m_bounce samples.
        m_last = m_line.read(m_bounce - 1);
        spring[i] += 0.25f * m_crash.processSample(m_last);
        boom[i] = 4.0f * m_boom.processSample(m_last);
    }
}
