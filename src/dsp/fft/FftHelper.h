#pragma once

#include <complex>
#include <cstdint>

#include "core/AutoBuffer.h"
#include "dsp/fft/fftwPlan.h"

/// A short-time FFT: the spectrum of one windowed frame after the other, in single precision. Bin 0
/// holds two real values in one complex number: that at 0 Hz and that at half the rate.
class FftHelper {
public:
    enum Window : int32_t { Hann = 0, Flat = 2 };  // all others keep the window as it was

    /// The only one that allocates. n is a power of two from 16 on.
    void setup(int32_t n, int32_t window);
    int32_t size() const noexcept { return m_size; }

    /// Of n samples, which stay as they are.
    void forward(const float* in) noexcept;
    /// Back to n samples. Uses the spectrum up.
    void inverse(float* out) noexcept;

    // For the first `bins` of the n / 2 bins.
    void getMagnitudes(float* out, int32_t bins) const noexcept;
    void getPhases(float* out, int32_t bins) const noexcept;
    void setPolar(const float* magnitudes, const float* phases, int32_t bins) noexcept;
    /// Phases stay as they are.
    void setMagnitudes(const float* magnitudes, int32_t bins) noexcept;
    /// Adds to the phases: a turn is 2 pi.
    void rotate(const float* turns, int32_t bins) noexcept;

    /// The circular autocorrelation of the windowed frame, for lags of 0 to n - 1 samples. Only
    /// frequencies below bin count / 2 enter. Uses the spectrum up.
    void autocorrelate(float* out, int32_t count) noexcept;

private:
    float* floats() const noexcept { return reinterpret_cast<float*>(m_bins.get()); }

    int32_t m_size = 0;
    AutoBuffer m_window, m_twiddles;
    FftwOwned<float*> m_work;
    FftwOwned<std::complex<float>*> m_bins;
    FftwOwned<fftwf_plan> m_forward;
    FftwOwned<fftwf_plan> m_inverse;
};
