/*
 * Splits a signal with two one-pole low-passes and adds up the input and both low-passes,
 * weighted. set() turns a mixture into five weights and hands them to the glides; process() uses
 * them for the whole block once the glides rest, and until then takes new ones for each frame.
 * Both ways go through weigh() and share the memories of the low-passes, so one can take over from
 * the other at any block.
 */
#include "dsp/filters/ThreeBands.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/lanes.h"

namespace {

HOT_LOOP void weigh(const float* in, float* out, int frames, const std::array<float, 5> weights,
                    float& lastLower, float& lastUpper) noexcept {
    const auto [ofInput, ofLower, ofUpper, lowerShare, upperShare] = weights;
    const float lowerRest = 1.0f - lowerShare;
    const float upperRest = 1.0f - upperShare;
    int i = 0;
    if (frames >= kLanes) {
        const DecayLanes lowerDecay(lowerRest), upperDecay(upperRest);
        // Starts with the last output in all lanes; after the loop lane 0 holds the one to go on
        // from.
        Lanes lowerBefore = Lanes{} + lastLower, upperBefore = Lanes{} + lastUpper;
        for (; i + kLanes <= frames; i += kLanes) {
            Lanes x;
            loadLanes(in + i, x);
            Lanes lower = lowerShare * x;
            Lanes upper = upperShare * x;
            lowerDecay.step(lower, lowerBefore);
            upperDecay.step(upper, upperBefore);
            x = ofInput * x + ofLower * lower + ofUpper * upper;
            storeLanes(x, out + i);
        }
        lastLower = lowerBefore[0];
        lastUpper = upperBefore[0];
    }
    for (; i < frames; ++i) {
        const float x = in[i];
        lastLower = lowerShare * x + lowerRest * lastLower;
        lastUpper = upperShare * x + upperRest * lastUpper;
        out[i] = ofInput * x + ofLower * lastLower + ofUpper * lastUpper;
    }
}

}  // namespace

void ThreeBands::set(const BandMix& mix) noexcept {
    // low*lower + middle*(upper - lower) + high*(x - upper), sorted by signal: three gains of 1
    // leave exactly the input.
    m_weights = {mix.high, mix.low - mix.middle, mix.middle - mix.high, mix.lower, mix.upper};
    // Gains of 2, 1 and 1 give the weights 1, 1 and 0: the input plus its lows. At 0 Hz, where
    // both low-passes equal the input, the three add up to mix.low.
    for (std::size_t i = 0; i < m_weights.size(); ++i) m_glides[i].set(m_weights[i]);
}

void ThreeBands::clear() noexcept {
    for (Glide& glide : m_glides) glide.arrive();
    m_lower = m_upper = 0.0f;
}

void ThreeBands::process(const float* in, float* out, int frames) noexcept {
    const auto rests = [](Glide& glide) { return glide.restsAt(glide.target()); };
    if (std::ranges::all_of(m_glides, rests)) {
        return weigh(in, out, frames, m_weights, m_lower, m_upper);
    }
    // The parts below work in place on out.
    if (in != out) std::copy_n(in, frames, out);
    inParts<kStepFrames>({out, static_cast<std::size_t>(frames)}, [this](std::span<float> part) {
        std::array<float, kStepFrames> way[5];
        for (int w = 0; w < 5; ++w) m_glides[w].fill(std::span(way[w]).first(part.size()));
        for (std::size_t i = 0; i < part.size(); ++i) {
            const std::array now = {way[0][i], way[1][i], way[2][i], way[3][i], way[4][i]};
            // One frame per call, since the coefficients of the low-passes glide as well as the
            // gains.
            weigh(&part[i], &part[i], 1, now, m_lower, m_upper);
        }
    });
}
