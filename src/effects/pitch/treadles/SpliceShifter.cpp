#include "effects/pitch/treadles/SpliceShifter.h"

#include <soundtouch/SoundTouch.h>

#include <algorithm>
#include <vector>

#include "dsp/sampleRate.h"

namespace {

constexpr float kReserveSeconds = 0.01f;
constexpr float kFadeOutSeconds = 0.004f;
constexpr float kFadeInSeconds = 0.01f;
constexpr float kMostWaitingSeconds = 0.07f;

/// A splice is in tune only if the search for it spans more than a period of the note. Downwards
/// SoundTouch splices the lowered sound, whose periods are longer: the search grows to hold the
/// low E an octave down.
void tune(soundtouch::SoundTouch& library, float semitones) {
    const float depth = std::clamp(-semitones / 12.0f, 0.0f, 1.0f);
    library.setSetting(SETTING_SEEKWINDOW_MS, 15 + static_cast<int>(21.0f * depth));
    // Exact unison has an order of stages of its own, and leaving it clicks.
    constexpr float kHairBelow = -0.001f;
    library.setPitchOctaves((semitones > 0.0f ? semitones : std::min(semitones, kHairBelow)) /
                            12.0);
}

}  // namespace

SpliceShifter::SpliceShifter() { onSampleRateChanged(); }
SpliceShifter::~SpliceShifter() = default;

void SpliceShifter::onSampleRateChanged() {
    m_rate = g_sampleRate;
    m_library = std::make_unique<soundtouch::SoundTouch>();
    m_library->setSetting(SETTING_USE_AA_FILTER, 1);
    m_library->setSetting(SETTING_USE_QUICKSEEK, 1);
    m_library->setSetting(SETTING_SEQUENCE_MS, 16);  // short, to make up for the long search
    m_library->setSetting(SETTING_OVERLAP_MS, 6);
    constexpr float kHighestRate = 192000.0f;  // the library refuses more
    m_library->setSampleRate(static_cast<unsigned>(std::min(m_rate, kHighestRate)));
    m_library->setChannels(1);
    m_library->setRate(1.0);

    // Its buffers never shrink. Up and down, the sound passes them in a different order.
    const std::vector<float> silence(static_cast<std::size_t>(framesOf(0.25f)));
    for (const float semitones : {-12.0f, 1.2f}) {
        tune(*m_library, semitones);
        m_library->putSamples(silence.data(), static_cast<unsigned>(silence.size()));
    }
    tune(*m_library, m_semitones);
    clear();
}

void SpliceShifter::clear() noexcept {
    m_library->clear();
    m_toWait = framesOf(kReserveSeconds);
    m_presence = 0.0f;
    m_beginsAnew = false;
}

void SpliceShifter::setSemitones(float semitones) noexcept {
    // At unison SoundTouch changes the order of its stages and muddles what they hold. The stream
    // fades before that, and begins anew on the other side.
    const bool crosses = (semitones > 0.0f) != (m_semitones > 0.0f);
    if (crosses && m_presence > 0.0f) m_beginsAnew = true;
    if (semitones == m_semitones || m_beginsAnew) return;
    m_semitones = semitones;
    tune(*m_library, semitones);
    if (crosses) clear();
}

float SpliceShifter::exchange(const StepBuffer& in, StepBuffer& out) noexcept {
    m_library->putSamples(in.data(), kStepFrames);
    out = {};
    if (m_toWait > 0) {
        if (m_library->numSamples() > 0) m_toWait -= kStepFrames;
        return 0.0f;
    }
    m_library->receiveSamples(out.data(), kStepFrames);
    const auto left = static_cast<int>(m_library->numSamples());
    const auto fadeOut = static_cast<float>(framesOf(kFadeOutSeconds));
    m_beginsAnew = m_beginsAnew || left > framesOf(kMostWaitingSeconds);
    const float change = m_beginsAnew ? -1.0f / fadeOut : 1.0f / (kFadeInSeconds * m_rate);
    m_presence = std::min({m_presence + change * kStepFrames, 1.0f,
                           static_cast<float>(left - kStepFrames) / fadeOut});
    if (m_presence > 0.0f) return m_presence;

    m_library->receiveSamples(static_cast<unsigned>(left));
    m_toWait = framesOf(kReserveSeconds);
    m_beginsAnew = false;
    return m_presence = 0.0f;
}
