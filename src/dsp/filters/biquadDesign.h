#pragma once

/// The coefficients of a biquad: y = b0*x + b1*x1 + b2*x2 - a1*y1 - a2*y2. As it stands here it
/// passes its input. In double precision, because low frequencies show only in the last digits.
struct BiquadCoefficients {
    double b0 = 1.0;
    double b1 = 0.0;
    double b2 = 0.0;
    double a1 = 0.0;
    double a2 = 0.0;

    bool operator==(const BiquadCoefficients&) const = default;
};

/// Second-order responses for the current rate, after the Audio EQ Cookbook. Any argument gives a
/// stable filter: the frequency is held within the band, Q above 0.001; what isn't a number gives a
/// filter that passes its input.
///
/// The gain of the low-pass, high-pass and band-pass counts half: 6 makes them 3 dB louder. The
/// slope of the shelves counts a quarter: 4 is the steepest without a bump.
namespace biquad {
BiquadCoefficients peaking(float gainDb, float freqHz, float q) noexcept;
BiquadCoefficients lowPass(float gainDb, float freqHz, float q) noexcept;
BiquadCoefficients highPass(float gainDb, float freqHz, float q) noexcept;
BiquadCoefficients bandPass(float gainDb, float freqHz, float q) noexcept;
BiquadCoefficients lowShelf(float gainDb, float freqHz, float slope) noexcept;
BiquadCoefficients highShelf(float gainDb, float freqHz, float slope) noexcept;
/// First order, from one linear gain at 0 Hz to another at half the rate.
BiquadCoefficients firstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept;
}  // namespace biquad
