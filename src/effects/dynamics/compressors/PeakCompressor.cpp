/*
 * Runs the compressor that a design describes. apply has the design turn the knobs into settings
 * and hands these to the stages; runPart then takes the sound through pad, rider, tone, mix and
 * volume. The design is kept by reference and must outlive the effect.
 */
#include "effects/dynamics/compressors/PeakCompressor.h"

#include <algorithm>

#include "dsp/math/inParts.h"

PeakCompressor::PeakCompressor(const CompressorDesign& design)
    : TableFx(design.controls), m_design(design) {
    setDefaults();
}

void PeakCompressor::onSampleRateChanged() { apply(0, value(0)); }

void PeakCompressor::apply(int, float) {
    // Knobs that a design does not have stay 0. The transform does not check the length, so a
    // design may have seven controls at most.
    CompressorDesign::Knobs knobs{};
    std::ranges::transform(values(), knobs.begin(),
                           [](float value) { return std::clamp(value, 0.0f, 1.0f); });
    const CompressorSettings to = m_design.settings(knobs);
    m_rider.set(
        {.thresholdDb = to.thresholdDb,
         .ratio = to.ratio,
         .attackSeconds = to.attackSeconds,
         .releaseSeconds = to.releaseSeconds,
         .curve = m_design.isSoft ? PeakRider::Curve::Amplitudes : PeakRider::Curve::Decibels,
         .slowReleaseSeconds = to.slowReleaseSeconds});
    m_pad.set(to.pad);
    m_mix.setShare(to.blend, to.level);
    m_volume.set(to.volume);
    if (m_design.hasTone) m_tone.designHighShelf(to.toneDb, 1000.0f, 4.0f);
}

void PeakCompressor::run(std::span<float> block) noexcept {
    inParts<kLongest>(block, [this](std::span<float> part) { runPart(part); });
}

void PeakCompressor::runPart(std::span<float> part) noexcept {
    float* const sound = part.data();
    const auto frames = static_cast<int32_t>(part.size());
    std::array<float, kLongest> dry;
    // Copied in front of the pad, so the dry share of the mix has neither pad nor compression nor
    // tone in it.
    std::ranges::copy(part, dry.begin());
    m_pad.scale(part);
    // Behind the pad, as the meter must see the level that the rider hears.
    measureInput(part);
    m_rider.process(part);
    if (m_design.hasTone) m_tone.process(sound, sound, frames);
    m_mix.process(part, dry.data());
    if (m_design.hasVolume) m_volume.process(sound, sound, frames);
    measureOutput(part);
}
