#include "effects/delay/tape/EchoDrum.h"

#include "dsp/sampleRate.h"
#include "effects/frame/knobLaws.h"

namespace {

constexpr FilterRow kHeadFilters[] = {
    {onePoleBand, 0.0f, 1500.0f, 100.0f},
    {biquad::peaking, 1.0f, 800.0f, 0.7f},
};
constexpr float kMostFeedback = 0.995f;  // the filters of a head gain 0.4 % at their peak

}  // namespace

EchoDrum::EchoDrum(unsigned seed) : m_wow(seed) {
    for (TapeHead& head : m_heads) head.track().setGlide(0.00001);  // the drum is heavy
}

void EchoDrum::onSampleRateChanged() {
    constexpr float kLongestTurnSeconds = 11.8f;  // a bar at 21 BPM
    for (std::size_t i = 0; i < kHeads; ++i) {
        m_heads[i].track().resizeToSeconds(kLongestTurnSeconds * static_cast<float>(i + 1) /
                                           kHeads);
        m_heads[i].setFilters(kHeadFilters);
    }
    m_tube.onSampleRateChanged();
    m_presence.designPeaking(6.0f, 3400.0f, 1.0f);
}

void EchoDrum::clear() noexcept {
    for (TapeHead& head : m_heads) head.track().clear();
    m_tube.clear();
    m_wow.restart();
}

void EchoDrum::fadeOut() noexcept {
    for (TapeHead& head : m_heads) head.track().fadeOut();
}

void EchoDrum::leap() noexcept {
    for (TapeHead& head : m_heads) head.track().leap();
}

void EchoDrum::setDrive(float knob) noexcept { m_drive.set(2.0f * tapered(knob)); }

void EchoDrum::setRepeat(float knob) noexcept {
    const float gain = std::min(kMostFeedback, KnobTaper::gainAt(5, knob));
    for (TapeHead& head : m_heads) head.setFeedback(gain);
}

void EchoDrum::setTone(float knob) noexcept {
    const FilterRow tilt[] = {{biquad::lowShelf, -12.0f * knob, 250.0f, 4.0f},
                              {biquad::highShelf, 12.0f * knob, 250.0f, 4.0f}};
    m_tone.set(tilt);
}

void EchoDrum::setWow(float knob) noexcept {
    m_wow.setRange((0.002f * knob + 0.0001f) * g_sampleRate,
                   (0.004f * knob + 0.0003f) * g_sampleRate);
}

void EchoDrum::setTurn(double seconds) noexcept {
    for (std::size_t i = 0; i < kHeads; ++i) {
        m_heads[i].track().setTarget(seconds * g_sampleRate * static_cast<double>(i + 1) / kHeads);
    }
}

void EchoDrum::setHeads(unsigned heard) noexcept {
    for (std::size_t i = 0; i < kHeads; ++i) m_heard[i].set(heard >> i & 1);
}

void EchoDrum::plan() noexcept {
    const double wow = m_wow.next();
    for (TapeHead& head : m_heads) head.plan(wow);
    for (Glide& heard : m_heard) heard.plan();
    m_drive.plan();
    m_level.plan();
}

void EchoDrum::process(std::span<float> sound, int at) noexcept {
    StepSound recorded(sound);
    scale(recorded, m_drive, at);
    m_tube.process(recorded);
    m_presence.process(recorded.data(), recorded.data(), recorded.frames());
    StepSound sum = StepSound::silence(sound.size());
    for (std::size_t i = 0; i < kHeads; ++i) {
        StepSound echoes = recorded;
        m_heads[i].process(echoes, at);
        addScaled(sum, echoes.data(), m_heard[i], at);
    }
    m_tone.process(sum);
    addScaled(sound, sum.data(), m_level, at);
}
