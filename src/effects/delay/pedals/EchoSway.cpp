/*
 * Delays echoes by a time that sways around 16 ms, and blends them with a little of the straight
 * sound. plan() works out the delay to reach in each step, and process() reads the line along that
 * ramp, so plan() must come first. Switching on or off is a crossfade with the straight echoes.
 */
#include "effects/delay/pedals/EchoSway.h"

#include <cmath>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/fades/StepSound.h"
#include "dsp/math/sine.h"
#include "dsp/sampleRate.h"

namespace {

constexpr double kSlowHz = 1.6578, kFastHz = 2.6526;
constexpr float kMiddleSeconds = 0.016f, kSlowSeconds = 0.006f, kFastSeconds = 0.000875f;
constexpr float kStraightGain = 0.4f;

}  // namespace

void EchoSway::onSampleRateChanged() {
    m_line.resize(0.032f, g_sampleRate);
    clear();
}

void EchoSway::clear() noexcept {
    m_line.clear();
    m_delay.startFrom(kMiddleSeconds * g_sampleRate);
    m_fastTurns = 0.0;
    m_slowFrame = 0;
    m_slow = 0.0f;
}

/// Rises and falls like the charge of a capacitor, and is rounded off by a one-pole smoother.
float EchoSway::slowWave() noexcept {
    // Equals 1 - 0.9999^32, so it fits steps of 32 samples and must change with their length.
    constexpr float kShare = 0.00319504f;  // of the way in a step, at 0.0001 a sample
    const auto period = static_cast<int32_t>(g_sampleRate / kSlowHz);
    const auto rise = static_cast<float>(period / 2);
    const float at = static_cast<float>(m_slowFrame) + 0.5f * (kStepFrames - 1);
    const float fallen = (at - rise) / (static_cast<float>(period) - rise);
    const float wave =
        at < rise ? KnobTaper::gainAt(5, at / rise) : KnobTaper::gainAt(0, 1.0f - fallen);
    m_slowFrame = (m_slowFrame + kStepFrames) % (period + 1);
    return m_slow += kShare * (2.0f * wave - 1.0f - m_slow);
}

void EchoSway::plan() noexcept {
    m_on.plan();
    m_fast.plan();
    if (m_on.restsAt(0.0f)) return;
    m_fastTurns += kFastHz * kStepFrames / g_sampleRate;
    if (m_fastTurns >= 1.0) m_fastTurns -= 1.0;
    const float fast = kFastSeconds * sineOfTurns(static_cast<float>(m_fastTurns));
    // slowWave() is called at either speed, so the slow sway keeps its place while the fast one is
    // heard.
    const float sway = std::lerp(kSlowSeconds * slowWave(), fast, m_fast.end());
    m_delay.reach((kMiddleSeconds + sway) * g_sampleRate);
}

void EchoSway::process(std::span<float> echoes, int at) noexcept {
    // The line is fed even while the effect is off, so switching on finds recent echoes in it.
    if (m_on.restsAt(0.0f)) return m_line.write(echoes);
    const StepSound straight(echoes);
    m_line.readAhead(m_delay.at(at), m_delay.slope(), echoes);
    m_line.write(straight);
    for (std::size_t i = 0; i < echoes.size(); ++i) echoes[i] += kStraightGain * straight[i];
    crossfade(echoes, straight.data(), m_on, at);
}
