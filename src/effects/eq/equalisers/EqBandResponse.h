#pragma once

#include <span>

#include "dsp/filters/biquadDesign.h"

/// One band of the FIR equaliser: a biquad, worked out once to give the impulse response.
class EqBandResponse {
public:
    /// In the order of the stored codes.
    enum class Type { Peaking, LowShelf, HighShelf, LowPass, HighPass };

    /// For the current rate. The passes have no gain.
    void design(Type type, float freqHz, float gainDb, float q) noexcept;
    /// Puts the band behind the filters whose impulse response this is.
    void applyTo(std::span<double> response) const noexcept;

private:
    BiquadCoefficients m_biquad;
};
