/*
 * Puts a PeakRider between two gliding gains, followed by a tone filter and a volume where the
 * design has them. Any knob change recomputes the whole setting through the design's function.
 */
#include "effects/dynamics/PeakCompressor.h"

#include <algorithm>

#include "dsp/math/gain.h"

// The design is kept by reference and must outlive the effect.
PeakCompressor::PeakCompressor(const CompressorDesign& design)
    : TableFx(design.controls), m_design(design) {
    for (Glide* glide : {&m_pad, &m_level}) glide->setShare(0.01f);
    setDefaults();
    // Without the jump the first block would glide towards its pad.
    m_pad.jumpTo(m_pad.target());
}

// The rider's times and the tone filter depend on the rate; apply ignores its arguments.
void PeakCompressor::onSampleRateChanged() { apply(0, value(0)); }

void PeakCompressor::apply(int, float) {
    // Knobs without a row stay 0; more than four rows would overrun the array.
    CompressorDesign::Knobs knobs{};
    std::ranges::transform(values(), knobs.begin(),
                           [](float value) { return std::clamp(value, 0.0f, 1.0f); });
    const CompressorSettings to = m_design.settings(knobs);
    m_rider.set(
        {.thresholdDb = to.thresholdDb,
         .ratio = to.ratio,
         .attackSeconds = to.attackSeconds,
         .releaseSeconds = to.releaseSeconds,
         .curve = m_design.isSoft ? PeakRider::Curve::Amplitudes : PeakRider::Curve::Decibels});
    m_pad.setTarget(to.pad);
    m_level.setTarget(to.level);
    m_volume.setValue(to.volume);
    if (m_design.hasTone) m_tone.designHighShelf(to.toneDb, 1000.0f, 4.0f);
}

void PeakCompressor::run(std::span<float> block) noexcept {
    float* const sound = block.data();
    const auto frames = static_cast<int32_t>(block.size());
    m_pad.scale(sound, sound, frames);
    m_rider.process(block);
    m_level.scale(sound, sound, frames);
    if (m_design.hasTone) m_tone.process(sound, sound, frames);
    if (m_design.hasVolume) m_volume.process(sound, sound, frames);
}
