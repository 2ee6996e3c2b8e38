/*
 * Reverberates one channel: six parallel combs make the early reflections and m_late the tail,
 * each with its own equaliser, and their sum is delayed and mixed with the dry input. Parameters
 * are kept as knob values in m_values, and apply turns one of them, or the whole group it belongs
 * to, into gains, filters and times. processBlock cuts the sound into chunks that fit the buffers
 * of playChunk.
 */
#include "effects/reverb/rack/FDNReverb.h"

#include <cmath>

#include "dsp/math/gain.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"
#include "effects/frame/knobLaws.h"

namespace {

constexpr float kLongestWetDelay = 0.1f;  // seconds

struct Comb {
    int length;  // at 44.1 kHz
    float weight;
};
constexpr Comb kEarly[] = {{298, 0.490154f}, {1034, 0.48868f}, {942, 0.47646f},
                           {284, 0.463416f}, {86, 0.439657f},  {208, 0.424322f}};
constexpr float kCombFeedback = 0.5f;

int32_t atCurrentRate(int length) noexcept {
    const float scaled = static_cast<float>(length) * g_sampleRate;
    // Keeps the time of a comb at other rates, with one frame as the least; 298 becomes 324 at 48
    // kHz.
    return std::max(1, static_cast<int32_t>(scaled / 44100.0));
}

/// `Sound` is Lanes or a single sample.
template <class Sound>
LANES_INLINE void reflectAt(int i, float* const* lines, const float* in, float* out) noexcept {
    Sound x, heard, sum = {};
    loadLanes(in + i, x);
    for (std::size_t j = 0; j < std::size(kEarly); ++j) {
        loadLanes(lines[j] + i, heard);
        sum += heard;
        // The slot is read before it is overwritten, so it yields the sound of one comb length
        // ago. An impulse of 1 leaves the first comb as 0.49, then 0.245, halving each time.
        storeLanes(kEarly[j].weight * x + kCombFeedback * heard, lines[j] + i);
    }
    storeLanes(sum, out + i);
}

HOT_LOOP void reflect(float* const* lines, const float* in, float* out, int frames) noexcept {
    int i = 0;
    for (; i + kLanes <= frames; i += kLanes) reflectAt<Lanes>(i, lines, in, out);
    for (; i < frames; ++i) reflectAt<float>(i, lines, in, out);
}

}  // namespace

FDNReverb::FDNReverb() {
    // Before onSampleRateChanged, which loads these values into the filters and gains.
    m_values.fill(0.2f);
    onSampleRateChanged();
}

void FDNReverb::onSampleRateChanged() {
    std::array<int32_t, std::size(kEarly)> delays;
    std::ranges::transform(kEarly, delays.begin(),
                           [](const Comb& comb) { return atCurrentRate(comb.length); });
    m_combs.resize(delays);
    m_late.tune();
    // The spare 10 ms make room for the chunk that playChunk writes before it reads.
    m_wetDelay.resize(kLongestWetDelay + 0.01f, g_sampleRate);
    load(Values{m_values});
    m_wetFrames.clear();
}

void FDNReverb::reset() {
    m_combs.clear();
    m_late.clear();
    m_wetDelay.clear();
    m_wetFrames.clear();
    for (Glide* gain : {&m_earlyGain, &m_lateGain}) gain->arrive();
    m_mix.arrive();
}

void FDNReverb::load(const Values& values) noexcept {
    m_values = values;
    // One index is enough for a group: apply designs all nine values of an equaliser together, and
    // LowDecay takes HighDecay and Crossover along.
    for (const int32_t index : {DryGain, EarlyGain, LateGain, EarlyEqualiser, LateEqualiser,
                                LowDecay, Mix, WetDelay, Presence}) {
        apply(index);
    }
}

void FDNReverb::setParameter(int32_t index, float value) {
    // NaN and infinity are dropped before they reach the filters and feedback loops, where they
    // would linger.
    if (index < 0 || index >= ParamCount || !std::isfinite(value)) return;
    m_values[static_cast<std::size_t>(index)] = value;
    apply(index);
}

float FDNReverb::getParameter(int32_t index) {
    return index < 0 || index >= ParamCount ? 0.0f : m_values[static_cast<std::size_t>(index)];
}

float FDNReverb::knob(int32_t index) const noexcept {
    return turned(m_values[static_cast<std::size_t>(index)]);
}

void FDNReverb::apply(int32_t index) noexcept {
    const std::span all{m_values};
    if (index >= EarlyEqualiser && index < LateEqualiser) {
        return m_earlyEqualiser.design(all.subspan<EarlyEqualiser, 9>());
    }
    if (index >= LateEqualiser && index < LowDecay) {
        return m_lateEqualiser.design(all.subspan<LateEqualiser, 9>());
    }
    switch (index) {
        case EarlyGain: m_earlyGain.set(dbToGain(18.0f * knob(index) - 9.0f)); return;
        case LateGain: m_lateGain.set(0.5f * dbToGain(48.0f * knob(index) - 24.0f)); return;
        case LowDecay:
        case HighDecay:
        case Crossover:
            // Over the knobs' range this gives 0.01 to 10 seconds, 0.01 to 6 seconds and 50 Hz to
            // 16 kHz. The crossover is exponential: its middle is 50 * sqrt(320), about 894 Hz.
            return m_late.setDecay({.lowSeconds = 9.99 * knob(LowDecay) + 0.01,
                                    .highSeconds = 5.99 * knob(HighDecay) + 0.01,
                                    .crossoverHz = 50.0 * std::pow(320.0, knob(Crossover))});
        case DryGain:
        case Mix:
            // The dry level depends on both knobs, so either index sets the pair. With DryGain at
            // 0.5, which is 0 dB, and Mix at 0.25, dry is 0.75 and wet 0.25.
            return m_mix.set(dbToGain(30.0f * knob(DryGain) - 15.0f) * (1.0f - knob(Mix)),
                             knob(Mix));
        case WetDelay:
            return m_wetFrames.choose(
                static_cast<int32_t>(knob(index) * kLongestWetDelay * g_sampleRate));
        case Presence: return m_presence.designPeaking(7.5f, 750.0f * knob(index) + 250.0f, 1.0f);
    }
}

void FDNReverb::Equaliser::design(std::span<const float> values) noexcept {
    std::array<float, 9> x;
    std::ranges::transform(values, x.begin(), turned);
    const auto wide = [](float v) { return 9.8f * v + 0.2f; };
    // The values come in threes: frequency, width, gain for the shelves, but frequency, gain,
    // width for the peak. A shelf is flat at 0.75, as 40 * 0.75 - 30 = 0 dB.
    lowShelf.designLowShelf(40.0f * x[2] - 30.0f, 480.0f * x[0] + 20.0f, wide(x[1]));
    peak.designPeaking(30.0f * x[4] - 15.0f, 4900.0f * x[3] + 100.0f, wide(x[5]));
    highShelf.designHighShelf(40.0f * x[8] - 30.0f, 9000.0f * x[6] + 1000.0f, wide(x[7]));
}

void FDNReverb::Equaliser::process(float* sound, int32_t frames) noexcept {
    for (FiltBiquad* filter : {&lowShelf, &highShelf, &peak}) filter->process(sound, sound, frames);
}

void FDNReverb::processBlock(const float* const* in, float* const* out, int32_t frames) noexcept {
    for (int32_t done = 0; done < frames; done += kChunk) {
        const int32_t size = std::min(kChunk, frames - done);
        playChunk(in[0] + done, out[0] + done, size);
    }
}

void FDNReverb::hearCombs(const float* in, float* early, int32_t frames) noexcept {
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(m_combs.mostFrames(), frames - done);
        reflect(m_combs.next(size).data(), in + done, early + done, size);
        m_combs.advance(size);
    }
}

void FDNReverb::playChunk(const float* in, float* out, int32_t frames) noexcept {
    std::array<float, kChunk> early, late;
    const std::span wet{late.data(), static_cast<std::size_t>(frames)};
    hearCombs(in, early.data(), frames);
    m_earlyEqualiser.process(early.data(), frames);
    m_presence.process(early.data(), early.data(), frames);

    std::copy_n(in, frames, late.begin());
    m_lateGain.scale(wet);
    m_late.process(late.data(), late.data(), frames);
    m_lateEqualiser.process(late.data(), frames);

    m_earlyGain.addTo(wet, early.data());
    m_mix.wet.scale(wet);
    m_wetDelay.write(wet);
    m_wetFrames.process(wet, [&](int32_t delay, std::span<float> heard) {
        // This chunk is already in the line, so its length is added; a delay of 0 hears the chunk
        // itself.
        m_wetDelay.readAhead(frames + delay, 0.0, heard);
    });
    m_mix.dry.addTo(wet, in);
    // Written last, because in may be the same buffer, as in the rack effect, and the dry sound is
    // needed until the line above.
    std::ranges::copy(wet, out);
}
