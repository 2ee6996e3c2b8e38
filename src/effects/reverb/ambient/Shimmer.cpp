/*
 * Turns the input into a climbing, sustained pad and adds the reverb's previous tail, raised an
 * octave.
 */
#include "effects/reverb/ambient/Shimmer.h"

Shimmer::Shimmer() {
    m_octave.setPitchShift(12.0f);
    m_sustain.setMagnitudeAttack(0.001f);
    m_sustain.setMagnitudeRelease(0.05f);
    m_climb.setPitch(12.0f);
    m_climb.setGrainLength(0.3f);
}

void Shimmer::onSampleRateChanged() {
    m_climb.onSampleRateChanged();
    m_body.designPeaking(6.0f, 200.0f, 0.5f);
    m_returnHighCut.designLowPass(0.0f, 4500.0f, 0.7f);
    m_returnLowCut.designHighPass(0.0f, 40.0f, 0.7f);
}

void Shimmer::clear() noexcept {
    m_climb.clear();
    m_octave.reset();
    m_sustain.reset();
    m_return = {};
}

void Shimmer::setDecay(float knob) noexcept {
    m_again = 0.3f + 0.2f * knob;
    // From 0.8 to 0.93 over the knob's range; below 1, so the echoes die away.
    m_climb.setFeedback(0.8f + 0.13f * knob);
}

void Shimmer::process(std::span<float> sound, int at) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    m_body.process(sound.data(), sound.data(), frames);
    m_climb.processBlock(sound);
    m_sustain.process(sound.data(), sound.data(), frames);
    // Runs before listen for the same frames, as m_return still holds the tail of the previous
    // step, which listen then overwrites. The frames from at on must fit into kStepFrames.
    for (int32_t i = 0; i < frames; ++i) sound[i] += m_again * m_return[at + i];
}

void Shimmer::listen(std::span<const float> tail, int at) noexcept {
    const auto frames = static_cast<int32_t>(tail.size());
    float* octave = m_return.data() + at;
    m_octave.process(tail.data(), octave, frames);
    m_returnLowCut.process(octave, octave, frames);
    m_returnHighCut.process(octave, octave, frames);
}
