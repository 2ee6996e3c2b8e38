#include "dsp/filters/ThreeBands.h"

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"
#include "dsp/math/toInt.h"
#include "dsp/sampleRate.h"

namespace {

/// Linear interpolation, `share` of the way from one mixture to another.
BandMix between(const BandMix& from, const BandMix& to, float share) noexcept {
    const auto part = [share](float a, float b) { return a + share * (b - a); };
    return {part(from.low, to.low), part(from.middle, to.middle), part(from.high, to.high),
            part(from.lower, to.lower), part(from.upper, to.upper)};
}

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

void ThreeBands::set(const BandMix& mix) noexcept {
    if (mix == m_target) return;
    m_target = mix;
    constexpr float kTimeConstants = 16.0f;  // until nobody hears the rest
    m_toGlide = toInt(kTimeConstants * m_seconds * g_sampleRate);
    if (!m_wasHeard) clear();
}

void ThreeBands::clear() noexcept {
    m_now = m_ahead = m_target;
    m_toGlide = 0;
    m_wasHeard = false;
    m_lower = m_upper = 0.0f;
}

void ThreeBands::process(const float* in, float* out, int frames) noexcept {
    m_wasHeard = true;
    const int gliding = std::min(frames, m_toGlide);
    if (gliding > 0) glide(in, out, gliding);
    weigh(in + gliding, out + gliding, frames - gliding, m_target, m_lower, m_upper);
}

void ThreeBands::glide(const float* in, float* out, int frames) noexcept {
    const float share = 1.0f / (m_seconds * g_sampleRate);
    for (int i = 0; i < frames; ++i) {
        m_ahead = between(m_ahead, m_target, share);
        m_now = between(m_now, m_ahead, share);
        const float x = in[i];
        m_lower += m_now.lower * (x - m_lower);
        m_upper += m_now.upper * (x - m_upper);
        out[i] =
            m_now.low * m_lower + m_now.middle * (m_upper - m_lower) + m_now.high * (x - m_upper);
    }
    m_toGlide -= frames;
    if (m_toGlide == 0) m_now = m_ahead = m_target;
}
