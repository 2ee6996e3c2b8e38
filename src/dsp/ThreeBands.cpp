/*
 * Weighs three bands by one BandMix per block: below the first low-pass, between the two, and
 * above the second, with both states carried into the next block.
 */
#include "dsp/ThreeBands.h"

void ThreeBands::process(const float* in, float* out, int frames, const BandMix& mix) noexcept {
    const float lowerRest = 1.0f - mix.lower;
    const float upperRest = 1.0f - mix.upper;
    float lower = m_lower;
    float upper = m_upper;
    for (int i = 0; i < frames; ++i) {
        const float x = in[i];
        lower = mix.lower * x + lowerRest * lower;
        upper = mix.upper * x + upperRest * upper;
        out[i] = mix.low * lower + mix.middle * (upper - lower) + mix.high * (x - upper);
    }
    m_lower = lower;
    m_upper = upper;
}
