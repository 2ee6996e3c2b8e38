#pragma once

#include <complex>
#include <cstdint>
#include <memory>

#include "dsp/fft/fftwPlan.h"

/// The plans and memory that an FFT of one size needs, for one caller at a time.
class FftWorkArea {
public:
    explicit FftWorkArea(int32_t log2Size);

    const int32_t log2Size;
    const int32_t size;
    const double scale;  // 2 / size: makes an inverse transform complete

private:
    friend class RealFft;
    FftwOwned<std::complex<double>*> m_bins;  // also holds the samples
    FftwOwned<fftw_plan> m_forward;
    FftwOwned<fftw_plan> m_inverse;
};

/// Keeps work areas for the next design of the same size. Any thread but the audio thread.
class FftWorkPool {
public:
    /// Sizes from 2 to 2^30: log2Size is bounded to 1..30.
    static std::unique_ptr<FftWorkArea> get(int32_t log2Size);
    static void release(std::unique_ptr<FftWorkArea> area);
};

/// The real FFT in double precision, in place.
class RealFft {
public:
    /// Direction 1: a[0] and a[1] become the sums at 0 Hz and at half the rate; a[2k] the sum of
    /// a[j] * cos(2 pi j k / size), a[2k + 1] that of a[j] * sin(2 pi j k / size). Direction -1
    /// leads back, once the result is multiplied by the area's scale.
    static void transform(FftWorkArea& area, int direction, double* a) noexcept;

private:
    static void forward(FftWorkArea& area, double* a) noexcept;
    static void inverse(FftWorkArea& area, double* a) noexcept;
};
