#include "dsp/filters/ThreeBands.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"

namespace {

/// low*lower + middle*(upper - lower) + high*(x - upper), sorted by signal: three gains of 1 leave
/// exactly the input.
struct Weights {
    explicit Weights(const BandMix& mix) noexcept
        : lower(mix.low - mix.middle), upper(mix.middle - mix.high), input(mix.high) {}
    float lower;
    float upper;
    float input;
};

HOT_LOOP void weigh(const float* in, float* out, int frames, const BandMix& mix, float& lastLower,
                    float& lastUpper) noexcept {
    const Weights weight(mix);
    const float lowerRest = 1.0f - mix.lower;
    const float upperRest = 1.0f - mix.upper;
    int i = 0;
    if (frames >= kLanes) {
        const DecayLanes lowerDecay(lowerRest), upperDecay(upperRest);
        Lanes lowerBefore = Lanes{} + lastLower, upperBefore = Lanes{} + lastUpper;
        for (; i + kLanes <= frames; i += kLanes) {
            Lanes x;
            loadLanes(in + i, x);
            Lanes lower = mix.lower * x;
            Lanes upper = mix.upper * x;
            lowerDecay.step(lower, lowerBefore);
            upperDecay.step(upper, upperBefore);
            x = weight.input * x + weight.lower * lower + weight.upper * upper;
            storeLanes(x, out + i);
        }
        lastLower = lowerBefore[0];
        lastUpper = upperBefore[0];
    }
    for (; i < frames; ++i) {
        const float x = in[i];
        lastLower = mix.lower * x + lowerRest * lastLower;
        lastUpper = mix.upper * x + upperRest * lastUpper;
        out[i] = weight.input * x + weight.lower * lastLower + weight.upper * lastUpper;
    }
}

}  // namespace

void ThreeBands::process(const float* in, float* out, int frames, const BandMix& mix) noexcept {
    weigh(in, out, frames, mix, m_lower, m_upper);
}

void ThreeBands::process(const float* in, float* out, int frames, const BandMix& from,
                         const BandMix& to) noexcept {
    if (from == to) return process(in, out, frames, to);
    const float step = 1.0f / static_cast<float>(frames);
    for (int i = 0; i < frames; ++i) {
        const BandMix mix = between(from, to, step * static_cast<float>(i + 1));
        const float x = in[i];
        m_lower += mix.lower * (x - m_lower);
        m_upper += mix.upper * (x - m_upper);
        out[i] = mix.low * m_lower + mix.middle * (m_upper - m_lower) + mix.high * (x - m_upper);
    }
}
