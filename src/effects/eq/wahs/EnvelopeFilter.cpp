/*
 * Lets the loudness of the playing move the frequency of a resonant filter. A change of any knob
 * goes through the design's settings function, which yields the response and the targets for the
 * glides. For each part of a block, follow turns the dry sound into a curve of frequencies, then
 * the crossfade hands the wet copy to sweep together with the response to use, and the result is
 * mixed with the dry sound. Designs that keep the lows split them off before the filter and add
 * them back at the end.
 */
#include "effects/eq/wahs/EnvelopeFilter.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "effects/frame/knobLaws.h"

namespace {

constexpr float kHighestHz = 3200.0f;
// The root of the gain at the peak: 36 dB is a gain of about 63.1, and its root is 7.943.
constexpr float kRootOfPeak = 7.943282f;

/// `hz` comes in as the envelope.
HOT_LOOP void toFrequencies(float* __restrict hz, const float* restHz, const float* sweepHz,
                            std::size_t frames, float mostEnvelope, float lowestHz) noexcept {
    for (std::size_t i = 0; i < frames; ++i) hz[i] = std::min(hz[i], mostEnvelope);
    for (std::size_t i = 0; i < frames; ++i) {
        // Resting at 200 Hz with a sweep of 2000 Hz, an envelope of 0.5 gives 1200 Hz. A sweep of
        // -2000 Hz would give -800 Hz, which the lower limit catches.
        hz[i] = std::min(std::max(restHz[i] + sweepHz[i] * hz[i], lowestHz), kHighestHz);
    }
}

}  // namespace

EnvelopeFilter::EnvelopeFilter(const EnvelopeDesign& design)
    : TableFx(design.controls), m_design(design) {
    onSampleRateChanged();
    setDefaults();
}

void EnvelopeFilter::onSampleRateChanged() {
    m_envelope.setTimes(m_design.attackSeconds, m_design.releaseSeconds, g_sampleRate);
    m_emphasis.designPeaking(6.0f, 800.0f, 1.0f);
    m_lowPass.designLowPass(0.0f, 200.0f, 0.7f);
    m_highPass.designHighPass(0.0f, 200.0f, 0.7f);
}

void EnvelopeFilter::apply(int, float) {
    EnvelopeDesign::Knobs knobs{};
    // Writes one entry for each control, so a design may have seven at most. With fewer, the
    // remaining knobs stay 0.
    std::ranges::transform(values(), knobs.begin(), turned);
    const EnvelopeSettings to = m_design.settings(knobs);
    m_filter.choose(to.response);
    m_q.set(to.q);
    m_detectorGain.set(to.detectorGain);
    m_restHz.set(to.restHz);
    m_sweepHz.set(to.sweepHz);
    m_mix.set(to.dry, to.wet);
}

void EnvelopeFilter::run(std::span<float> block) noexcept {
    inParts<SweptFilter::kLongest>(block, [this](std::span<float> part) { runPart(part); });
}

void EnvelopeFilter::runPart(std::span<float> sound) noexcept {
    const auto frames = static_cast<int32_t>(sound.size());
    SweptFilter::Path path;
    // The detector has to hear the sound before the high-pass below takes the lows out of it in
    // place.
    follow(sound, path.hz);
    // Filled once for each part, outside the callback, so that the glide moves on by the part's
    // length however often sweep is called.
    m_q.fill({m_qs.data(), sound.size()});

    SweptFilter::Curve lows, wet;
    if (m_design.keepsLows) {
        // Must come before the high-pass, which overwrites its input.
        m_lowPass.process(sound.data(), lows.data(), frames);
        m_highPass.process(sound.data(), sound.data(), frames);
    }
    std::ranges::copy(sound, wet.begin());
    m_filter.process({wet.data(), sound.size()},
                     [&](Response response, SweptFilter& filter, std::span<float> swept) {
                         sweep(response, filter, swept, path);
                     });
    m_mix.add(sound, wet.data());
    if (m_design.keepsLows) {
        // The lows join after the mix, so neither the dry nor the wet gain touches them.
        for (int32_t i = 0; i < frames; ++i) sound[i] += lows[i];
    }
}

// One buffer serves three uses in turn: a copy of the sound, its envelope, and at last the
// frequencies.
void EnvelopeFilter::follow(std::span<const float> sound, SweptFilter::Curve& hz) noexcept {
    const std::span heard(hz.data(), sound.size());
    std::ranges::copy(sound, heard.begin());
    if (m_design.keepsLows) {
        m_emphasis.process(hz.data(), hz.data(), static_cast<int32_t>(heard.size()));
    }
    m_detectorGain.scale(heard);
    LevelMeter envelope = m_envelope;  // in registers
    for (float& sample : heard) sample = envelope.step(sample);
    // Without this the next part would start from the old envelope.
    m_envelope = envelope;

    SweptFilter::Curve restHz, sweepHz;
    m_restHz.fill({restHz.data(), heard.size()});
    m_sweepHz.fill({sweepHz.data(), heard.size()});
    toFrequencies(hz.data(), restHz.data(), sweepHz.data(), heard.size(), m_design.mostEnvelope,
                  m_design.lowestHz);
}

void EnvelopeFilter::sweep(Response response, SweptFilter& filter, std::span<float> sound,
                           SweptFilter::Path& path) noexcept {
    const auto frames = static_cast<int>(sound.size());
    const bool isPeak = response == Response::Peak;
    const float shareOfQ = isPeak ? 0.5f : 1.0f;  // the peak is twice as broad as the others
    // The path is shared by successive calls, so Q and amplitude are written anew for each
    // response, while the frequencies stay as follow left them.
    for (int i = 0; i < frames; ++i) path.q[i] = shareOfQ * m_qs[i];
    std::fill_n(path.amplitude.begin(), frames, isPeak ? kRootOfPeak : 1.0f);
    switch (response) {
        case Response::LowPass: return filter.processLowPass(sound.data(), frames, path);
        case Response::BandPass: return filter.processBandPass(sound.data(), frames, path);
        case Response::HighPass: return filter.processHighPass(sound.data(), frames, path);
        case Response::Peak: filter.processPeaking(sound.data(), frames, path);
    }
    // Reached by the peak alone, as the other responses return above.
    const float level = m_design.peakLevel;
    for (float& sample : sound) sample *= level;
}
