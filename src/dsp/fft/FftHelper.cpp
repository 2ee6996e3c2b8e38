/*
 * Turns a windowed frame of real samples into a spectrum and back, using a complex FFTW transform
 * of half the length. Going forward, the windowed samples land in the work buffer, FFTW writes the
 * bins, and convertHalfLength unfolds them in place; the inverse takes the opposite path and
 * overwrites the bins. In between, callers read or change the bins as magnitudes, phases or turns.
 * setup comes first, because the plans are tied to the buffers made there.
 */
#include "dsp/fft/FftHelper.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/lanes.h"
#include "dsp/math/polar.h"
#include "dsp/math/sine.h"

namespace {

// Hann divides by the size, not by size - 1, which makes the window periodic: with 16 samples it
// is 0 at i = 0, 0.5 at 4 and 1 at 8, and copies half a window apart add up to 1.
void fillWindow(std::span<float> window, int32_t type) {
    if (type == FftHelper::Flat) std::fill(window.begin(), window.end(), 1.0f);
    if (type != FftHelper::Hann) return;
    const double step = 2.0 * std::numbers::pi / static_cast<double>(window.size());
    for (std::size_t i = 0; i < window.size(); ++i) {
        window[i] = static_cast<float>(0.5 - 0.5 * std::cos(step * static_cast<double>(i)));
    }
}

template <class T>
T* allocate(int32_t count) {
    return static_cast<T*>(fftwf_malloc(sizeof(T) * static_cast<std::size_t>(count)));
}

// Spectra as real and imaginary parts by turns.

/// The FFT of real samples, made from one of half the length: that of complex numbers whose real
/// parts are the even samples and whose imaginary parts are the odd ones. Forward, this turns the
/// `count` bins of the shorter into those of the longer; backward, into twice those of the shorter.
/// `twiddles` begin with that of bin 1, and `count` is a multiple of eight.
HOT_LOOP void convertHalfLength(float* bins, const float* twiddles, int32_t count, bool forward) {
    constexpr Lanes kConjugate = {1, -1, 1, -1, 1, -1, 1, -1};
    constexpr LaneOrder kMirrored = {6, 7, 4, 5, 2, 3, 0, 1};
    constexpr int32_t kAtOnce = kLanes / 2;
    const float scale = forward ? 0.5f : 1.0f;
    // A complex product needs the signs -1, 1 on the swapped parts. The opposite signs multiply by
    // the conjugate twiddle, which undoes the forward turn.
    const Lanes direction = forward ? -kConjugate : kConjugate;
    // Bins from 1 up, and their mirror images down. Both end with the one in the middle.
    for (int32_t k = 1; k < count / 2; k += kAtOnce) {
        float* const low = bins + 2 * k;
        // With count = 8 there is one pass: low is bins 1 to 4, high is bins 4 to 7. They overlap
        // in bin 4, so both are loaded before either is stored.
        float* const high = bins + 2 * (count - k - kAtOnce + 1);
        Lanes a, b, twiddle;
        loadLanes(low, a);
        loadLanes(high, b);
        loadLanes(twiddles + 2 * (k - 1), twiddle);
        b = kConjugate * __builtin_shuffle(b, kMirrored);
        const Lanes sum = scale * (a + b);
        const Lanes difference = scale * (a - b);
        const Lanes turned =
            difference * __builtin_shuffle(twiddle, LaneOrder{0, 0, 2, 2, 4, 4, 6, 6}) +
            direction * __builtin_shuffle(difference, LaneOrder{1, 0, 3, 2, 5, 4, 7, 6}) *
                __builtin_shuffle(twiddle, LaneOrder{1, 1, 3, 3, 5, 5, 7, 7});
        storeLanes(sum + turned, low);
        storeLanes(__builtin_shuffle(kConjugate * (sum - turned), kMirrored), high);
    }
    // Here the shorter FFT has the sum of the even samples and that of the odd ones. Added, they
    // give the value at 0 Hz; subtracted, that at half the rate. Backward, the same lines return
    // both sums doubled.
    const float even = bins[0], odd = bins[1];
    bins[0] = even + odd;
    bins[1] = even - odd;
}

HOT_LOOP void magnitudes(const float* bins, float* out, int32_t count) {
    for (int32_t k = 0; k < count; ++k) {
        out[k] = std::sqrt(bins[2 * k] * bins[2 * k] + bins[2 * k + 1] * bins[2 * k + 1]);
    }
}

HOT_LOOP void phases(const float* bins, float* out, int32_t count) {
    for (int32_t k = 0; k < count; ++k) out[k] = phaseOf(bins[2 * k], bins[2 * k + 1]);
}

HOT_LOOP void fromPolar(const float* magnitudes, const float* phases, float* bins, int32_t count) {
    for (int32_t k = 0; k < count; ++k) {
        const SinCos direction = sinCosOf(phases[k]);
        bins[2 * k] = magnitudes[k] * direction.cos;
        bins[2 * k + 1] = magnitudes[k] * direction.sin;
    }
}

// A bin of 3 + 4i with a wanted magnitude of 10 gets the gain 10 / 5 = 2 and becomes 6 + 8i. One
// too faint to have a phase becomes the magnitude itself, at phase 0.
HOT_LOOP void scaleTo(const float* magnitudes, float* bins, int32_t count) {
    constexpr float kSilence = 1e-18f;
    for (int32_t k = 0; k < count; ++k) {
        const float re = bins[2 * k], im = bins[2 * k + 1];
        const float was = std::sqrt(re * re + im * im);
        const bool hasPhase = was > kSilence;  // the square of what is fainter may be 0
        const float gain = magnitudes[k] / (hasPhase ? was : 1.0f);
        bins[2 * k] = gain * (hasPhase ? re : 1.0f);
        bins[2 * k + 1] = gain * (hasPhase ? im : 0.0f);
    }
}

// A complex product with cos + i sin: 0.25 turns take 1 + 0i to 0 + 1i.
HOT_LOOP void turnBy(const float* turns, float* bins, int32_t count) {
    for (int32_t k = 0; k < count; ++k) {
        const float re = bins[2 * k], im = bins[2 * k + 1];
        const float cosine = cosineOfTurns(turns[k]), sine = sineOfTurns(turns[k]);
        bins[2 * k] = re * cosine - im * sine;
        bins[2 * k + 1] = re * sine + im * cosine;
    }
}

}  // namespace

void FftHelper::setup(int32_t n, int32_t window) {
    m_size = n;
    m_window.resize(n);
    fillWindow(m_window.span(), window);
    m_work.reset(allocate<float>(n));
    m_bins.reset(allocate<std::complex<float>>(n / 2));
    std::fill_n(m_bins.get(), n / 2, 0.0f);
    m_twiddles.resize(n / 2);
    // Bin k needs -i * exp(-2 pi i k / n); the 0.5 in the angle is the factor -i. Mirrored bins
    // share a twiddle, so n / 4 of them are enough.
    for (int32_t k = 1; k <= n / 4; ++k) {
        const double angle = -std::numbers::pi * (2.0 * k / n + 0.5);
        m_twiddles.span()[2 * k - 2] = static_cast<float>(std::cos(angle));
        m_twiddles.span()[2 * k - 1] = static_cast<float>(std::sin(angle));
    }

    auto* const work = reinterpret_cast<fftwf_complex*>(m_work.get());
    auto* const bins = reinterpret_cast<fftwf_complex*>(m_bins.get());
    const auto plan = [n](fftwf_complex* from, fftwf_complex* to, int direction) {
        return makeFftwPlan(
            [=] { return fftwf_plan_dft_1d(n / 2, from, to, direction, FFTW_ESTIMATE); });
    };
    m_forward = plan(work, bins, FFTW_FORWARD);
    m_inverse = plan(bins, work, FFTW_BACKWARD);
}

void FftHelper::forward(const float* in) noexcept {
    std::transform(in, in + m_size, m_window.buffer(), m_work.get(), std::multiplies<>());
    fftwf_execute(m_forward.get());
    convertHalfLength(floats(), m_twiddles.buffer(), m_size / 2, true);
}

void FftHelper::inverse(float* out) noexcept {
    convertHalfLength(floats(), m_twiddles.buffer(), m_size / 2, false);
    fftwf_execute(m_inverse.get());
    // FFTW doesn't normalise: its factor n / 2 times the 2 from convertHalfLength makes n. The
    // window is not divided out.
    const float scale = 1.0f / static_cast<float>(m_size);
    std::transform(m_work.get(), m_work.get() + m_size, out, [=](float x) { return x * scale; });
}

void FftHelper::getMagnitudes(float* out, int32_t bins) const noexcept {
    magnitudes(floats(), out, bins);
}

void FftHelper::getPhases(float* out, int32_t bins) const noexcept { phases(floats(), out, bins); }

void FftHelper::setPolar(const float* magnitudes, const float* phases, int32_t bins) noexcept {
    fromPolar(magnitudes, phases, floats(), bins);
}

void FftHelper::setMagnitudes(const float* magnitudes, int32_t bins) noexcept {
    scaleTo(magnitudes, floats(), bins);
}

void FftHelper::rotate(const float* turns, int32_t bins) noexcept { turnBy(turns, floats(), bins); }

void FftHelper::autocorrelate(float* out, int32_t count) noexcept {
    auto* const bins = m_bins.get();
    // The inverse FFT of the squared magnitudes is the autocorrelation. With n = 16 and count = 8,
    // bins 0 to 3 enter and bins 4 to 7 become zero.
    const int32_t used = std::clamp(count, 0, m_size) / 2;
    bins[0] = bins[0].real();  // without the value at half the rate
    std::transform(bins, bins + used, bins, [](std::complex<float> bin) { return std::norm(bin); });
    std::fill(bins + used, bins + m_size / 2, 0.0f);
    inverse(out);
}
