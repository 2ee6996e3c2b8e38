/*
 * Works out the biquad of one equaliser band and runs an impulse response through it. design must
 * come before applyTo, which changes only the response it is given, so bands are chained by
 * passing the same response along.
 */
#include "effects/eq/equalisers/EqBandResponse.h"

#include <algorithm>
#include <cmath>

namespace {

/// The slope, as the shelves take it, that gives them this Q.
float slopeOf(float q, float gainDb) noexcept {
    // At 0 dB a high Q brings the divisor close to 0; the clamp stops it at 0.00005 for a Q of
    // 100. A Q of 0.7071 gives a slope of 4 at any gain.
    const double a = std::pow(10.0, gainDb / 40.0), held = std::clamp(q, 0.001f, 100.0f);
    return static_cast<float>(4.0 / ((1.0 / (held * held) - 2.0) / (a + 1.0 / a) + 1.0));
}

}  // namespace

void EqBandResponse::design(Type type, float freqHz, float gainDb, float q) noexcept {
    const float db = std::clamp(gainDb, -40.0f, 24.0f);  // a damaged preset may hold anything
    switch (type) {
        case Type::Peaking: m_biquad = biquad::peaking(db, freqHz, q); break;
        case Type::LowShelf: m_biquad = biquad::lowShelf(db, freqHz, slopeOf(q, db)); break;
        case Type::HighShelf: m_biquad = biquad::highShelf(db, freqHz, slopeOf(q, db)); break;
        case Type::LowPass: m_biquad = biquad::lowPass(0.0f, freqHz, q); break;
        case Type::HighPass: m_biquad = biquad::highPass(0.0f, freqHz, q); break;
    }
}

void EqBandResponse::applyTo(std::span<double> response) const noexcept {
    const BiquadCoefficients& c = m_biquad;
    // Starts from silence on each call.
    double s1 = 0.0, s2 = 0.0;
    for (double& sample : response) {
        const double x = sample;
        sample = c.b0 * x + s1;
        // Needs the old s2, so it must come before the next line.
        s1 = c.b1 * x - c.a1 * sample + s2;
        s2 = c.b2 * x - c.a2 * sample;
    }
}
