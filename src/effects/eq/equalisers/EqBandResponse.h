#pragma once

#include <span>
#include <vector>

#include "dsp/filters/biquadDesign.h"

/// One band of the FIR equaliser: the impulse response of a biquad, moved to the middle of a
/// Hamming window. It delays the sound by 127 samples.
class EqBandResponse {
public:
    static constexpr int kTaps = 256;

    /// In the order of the stored codes.
    enum class Type { Peaking, LowShelf, HighShelf, LowPass, HighPass };

    /// For the current rate. The passes have no gain.
    void design(Type type, float freqHz, float gainDb, float q) noexcept;
    /// The taps of this band behind a filter with the given ones; none stands for no filter.
    std::vector<float> behind(std::span<const float> taps) const;

private:
    BiquadCoefficients m_biquad;
};
