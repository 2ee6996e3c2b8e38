#include "effects/eq/equalisers/EqBandResponse.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "dsp/fir/firBlock.h"

namespace {

constexpr int kTaps = EqBandResponse::kTaps;

/// The slope, as the shelves take it, that gives them this Q.
float slopeOf(float q, float gainDb) noexcept {
    const double a = std::pow(10.0, gainDb / 40.0), held = std::clamp(q, 0.001f, 100.0f);
    return static_cast<float>(4.0 / ((1.0 / (held * held) - 2.0) / (a + 1.0 / a) + 1.0));
}

std::array<float, kTaps> windowedResponse(const BiquadCoefficients& c) noexcept {
    constexpr int kLength = 1024, kCentre = (kTaps - 1) / 2;
    std::array<float, kTaps> taps;
    double x = 1.0, s1 = 0.0, s2 = 0.0;
    for (int n = 0; n < kLength; ++n, x = 0.0) {
        const double y = c.b0 * x + s1;
        s1 = c.b1 * x - c.a1 * y + s2;
        s2 = c.b2 * x - c.a2 * y;
        const int tap = (n + kCentre) % kLength;  // the end of the response comes round in front
        if (tap >= kTaps) continue;
        const double window = 0.54 - 0.46 * std::cos(2.0 * std::numbers::pi * tap / (kTaps - 1));
        taps[tap] = std::abs(y) < 1e-15 ? 0.0f : static_cast<float>(y * window);  // no denormals
    }
    return taps;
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

std::vector<float> EqBandResponse::behind(std::span<const float> taps) const {
    const auto own = windowedResponse(m_biquad);
    if (taps.empty()) return {own.begin(), own.end()};
    std::vector<float> joined(taps.size() + kTaps - 1), padded(joined.size() + kTaps - 1);
    std::ranges::copy(taps, padded.begin() + kTaps - 1);
    firBlock(own.data(), kTaps, &padded[kTaps - 1], joined.data(),
             static_cast<int32_t>(joined.size()));
    return joined;
}
