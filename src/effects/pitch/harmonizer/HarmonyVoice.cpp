#include "effects/pitch/harmonizer/HarmonyVoice.h"

#include "dsp/math/multiply.h"
#include "dsp/math/peakOf.h"

HarmonyVoice::HarmonyVoice(int number)
    : m_detects(number == 0), m_voice(PitchEngine::Harmonic, 0.0f, number % 2 * kStepFrames) {
    engine().setDetectionMode(m_detects ? PitchEngine::OwnInput : PitchEngine::ExternalFrequency);
    m_echo.setGlide(0.001);
}

void HarmonyVoice::onSampleRateChanged() {
    m_echo.resizeToSeconds(6.01f);
    reset();
}

void HarmonyVoice::reset() noexcept {
    m_voice.reset();
    m_echo.clear();
    m_quietFrames = m_echo.line().length();
}

void HarmonyVoice::plan(float level, float delayFrames, float feedback) noexcept {
    // What a longer delay would reach of a line that stood still is long past.
    if (isAsleep()) m_echo.clear(), m_quietFrames = m_echo.line().length();
    m_echo.setTarget(delayFrames);
    m_echo.plan();
    m_level.set(level);
    m_level.plan();
    m_feedback.set(feedback);
    m_feedback.plan();
    m_voice.plan(m_detects || level > 0.0f || m_level.value() > 1e-4f);
}

void HarmonyVoice::play(std::span<const float> in, std::span<float> sum, int at) noexcept {
    if (isAsleep()) return;
    StepSound echoes(in.size());
    m_voice.play(in, echoes.data(), at);
    multiply(echoes, PitchVoice::kMakeUpGain);
    float loudest = 0.0f;
    m_echo.repeat(echoes, m_feedback, at, EchoTape::kUntouched,
                  [&loudest](std::span<float> recorded, int) {
                      loudest = std::max(loudest, peakOf(recorded));
                  });
    addScaled(sum, echoes.data(), m_level, at);
    m_quietFrames =
        loudest > 1e-6f ? 0 : std::min(m_quietFrames + echoes.frames(), m_echo.line().length());
}
