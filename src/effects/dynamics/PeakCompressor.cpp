#include "effects/dynamics/PeakCompressor.h"

#include <algorithm>
#include <cmath>

#include "dsp/gain.h"
#include "dsp/hotLoop.h"
#include "dsp/powers.h"

namespace {

constexpr std::size_t kChunk = 256;
constexpr float kDbPerOctave = 6.0205999f;
constexpr float kSilence = 1e-9f;
constexpr float kLoudest = 1e6f;

float shareOfStep(float seconds) noexcept { return -std::expm1(-1.0f / (seconds * g_sampleRate)); }

/// Above the threshold, `ratio` decibels more come out as one.
HOT_LOOP void turnDown(float* sound, const float* envelope, const float* threshold, float ratio,
                       std::size_t frames) noexcept {
    const float slope = 1.0f / ratio - 1.0f;
    for (std::size_t i = 0; i < frames; ++i) {
        const float over = fastLog2(envelope[i] + kSilence) - threshold[i];
        sound[i] *= fastExp2(0.5f * slope * (over + std::abs(over)));  // 1 up to the threshold
    }
}

/// The same for amplitudes: it eases in and never flattens the sound.
HOT_LOOP void turnDownSoftly(float* sound, const float* envelope, const float* threshold,
                             float ratio, std::size_t frames) noexcept {
    const float rest = 1.0f / (ratio - 1.0f);
    const float scale = 1.0f / (1.0f + rest);
    for (std::size_t i = 0; i < frames; ++i) {
        const float kept = threshold[i] / (envelope[i] + kSilence);
        sound[i] *= ((kept < 1.0f ? kept : 1.0f) + rest) * scale;
    }
}

}  // namespace

PeakCompressor::PeakCompressor(const CompressorDesign& design)
    : TableFx(design.controls), m_design(design) {
    for (Glide* glide : {&m_threshold, &m_pad, &m_level}) glide->setShare(0.01f);
    setDefaults();
    m_pad.jumpTo(m_pad.target());
}

void PeakCompressor::onSampleRateChanged() { apply(0, value(0)); }

void PeakCompressor::apply(int, float) {
    CompressorDesign::Knobs knobs{};
    std::ranges::transform(values(), knobs.begin(),
                           [](float value) { return std::clamp(value, 0.0f, 1.0f); });
    const CompressorSettings to = m_design.settings(knobs);
    m_threshold.setTarget(m_design.isSoft ? dbToGain(to.thresholdDb)
                                          : to.thresholdDb / kDbPerOctave);
    m_ratio = to.ratio;
    m_attack = shareOfStep(to.attackSeconds);
    m_release = shareOfStep(to.releaseSeconds);
    m_pad.setTarget(to.pad);
    m_level.setTarget(to.level);
    m_volume.setValue(to.volume);
    if (m_design.hasTone) m_tone.designHighShelf(to.toneDb, 1000.0f, 4.0f);
}

void PeakCompressor::run(std::span<float> block) noexcept {
    float* const sound = block.data();
    const auto frames = static_cast<int32_t>(block.size());
    m_pad.scale(sound, sound, frames);
    for (std::span<float> rest = block; !rest.empty();) {
        const std::size_t length = std::min(kChunk, rest.size());
        compress(rest.first(length));
        rest = rest.subspan(length);
    }
    m_level.scale(sound, sound, frames);
    if (m_design.hasTone) m_tone.process(sound, sound, frames);
    if (m_design.hasVolume) m_volume.process(sound, sound, frames);
}

void PeakCompressor::compress(std::span<float> block) noexcept {
    std::array<float, kChunk> envelopes, thresholds;
    float envelope = m_envelope;
    Glide threshold = m_threshold;
    const float released = 1.0f - m_release;
    const float kept = released * (1.0f - m_attack);
    for (std::size_t i = 0; i < block.size(); ++i) {
        // It always falls; a louder sample pulls it up again.
        envelope = std::max(released * envelope,
                            kept * envelope + m_attack * std::min(std::abs(block[i]), kLoudest));
        envelopes[i] = envelope;
        thresholds[i] = threshold.step();
    }
    m_envelope = envelope;
    m_threshold = threshold;
    const auto curve = m_design.isSoft ? turnDownSoftly : turnDown;
    curve(block.data(), envelopes.data(), thresholds.data(), m_ratio, block.size());
}
