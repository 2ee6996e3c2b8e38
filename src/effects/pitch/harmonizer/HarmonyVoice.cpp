#include "effects/pitch/harmonizer/HarmonyVoice.h"

#include <cmath>

#include "dsp/sampleRate.h"

HarmonyVoice::HarmonyVoice(int number)
    : m_detects(number == 0), m_voice(PitchEngine::Harmonic, 0.0f, number % 2 * kStepFrames) {
    engine().setDetectionMode(m_detects ? PitchEngine::OwnInput : PitchEngine::ExternalFrequency);
}

void HarmonyVoice::onSampleRateChanged() {
    m_line.resize(6.01f, g_sampleRate);
    reset();
}

void HarmonyVoice::reset() noexcept {
    m_voice.reset();
    m_line.clear();
    m_last = 0.0f;
    m_quietFrames = m_line.length();
    m_isFresh = true;
}

void HarmonyVoice::plan(float level, float delayFrames, float feedback) noexcept {
    m_delayTarget = std::fmin(std::fmax(delayFrames, 1.0f), m_line.length() - 2);
    if (m_isFresh || isAsleep()) m_delay = m_delayTarget;
    // What a longer delay would reach of a line that stood still is long past.
    if (isAsleep()) m_line.clear(), m_quietFrames = m_line.length();
    m_isFresh = false;
    m_level.set(level);
    m_level.plan();
    m_feedback.set(feedback);
    m_feedback.plan();
    m_voice.plan(m_detects || level > 0.0f || m_level.value() > 1e-4f);
}

void HarmonyVoice::play(std::span<const float> in, float* sum, int at) noexcept {
    if (isAsleep()) return;
    StepBuffer shifted;
    m_voice.play(in, shifted.data(), at);
    const auto frames = static_cast<int>(in.size());
    double delay = m_delay;
    float last = m_last, loudest = 0.0f;
    for (int i = 0; i < frames; ++i) {
        const float fed = m_feedback.at(at + i) * last + shifted[i];
        m_line.write(fed);
        delay += (m_delayTarget - delay) * 0.001;
        last = m_line.readLinear(delay - 1.0);
        sum[i] += m_level.at(at + i) * last;
        loudest = std::max(loudest, std::abs(fed));
    }
    m_delay = delay;
    m_last = last;
    m_quietFrames = loudest > 1e-6f ? 0 : std::min(m_quietFrames + frames, m_line.length());
}
