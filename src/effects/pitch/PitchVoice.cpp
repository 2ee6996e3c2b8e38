/*
 * Runs a pitch engine on an input that fades in and out and skips it during rests, which plan
 * settles before each step for the play calls that follow.
 */
#include "effects/pitch/PitchVoice.h"

#include <algorithm>

PitchVoice::PitchVoice(PitchEngine::Form form, float semitones, int leadFrames)
    : m_engine(form), m_leadFrames(leadFrames) {
    m_engine.setPitchShift(semitones);
    reset();
}

void PitchVoice::reset() noexcept {
    m_engine.reset();
    // Silence fed in advance shifts where the engine's hops fall. A lead that is no multiple of
    // kStepFrames is rounded up to one.
    for (int done = 0; done < m_leadFrames; done += kStepFrames) {
        StepBuffer silence = {};
        m_engine.process(silence.data(), silence.data(), kStepFrames);
    }
    m_input.arrive();
    m_isResting = true;
    m_restedSteps = 0;
}

void PitchVoice::plan(bool isWanted) noexcept {
    constexpr int kStepsToSilence = 8192 / kStepFrames;
    constexpr int kStepsInLongestHop = 256 / kStepFrames;
    // A playing voice rests after 8192 unwanted frames on end; a single wanted step starts the
    // count afresh.
    m_unwantedSteps = isWanted ? 0 : std::min(m_unwantedSteps + 1, kStepsToSilence);
    // A rest lasts whole hops, so that the voice keeps its turn among the others.
    if (m_restedSteps == 0) {
        m_isResting = !isWanted && (m_isResting || m_unwantedSteps == kStepsToSilence);
    }
    // Back at 0 after 256 frames of rest. Until then a voice that is wanted again stays silent,
    // and its input stays faded out.
    if (m_isResting) m_restedSteps = (m_restedSteps + 1) % kStepsInLongestHop;
    m_input.set(isWanted && !m_isResting);
    m_input.plan();
}

void PitchVoice::play(std::span<const float> in, float* out, int at) noexcept {
    const auto frames = static_cast<int>(in.size());
    if (m_isResting) {
        std::fill_n(out, frames, 0.0f);
        return;
    }
    for (int i = 0; i < frames; ++i) out[i] = in[i] * m_input.at(at + i);
    m_engine.process(out, out, frames);
}
