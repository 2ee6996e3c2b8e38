#include "dsp/fft/FftHelper.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/polar.h"
#include "dsp/math/sine.h"

namespace {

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

HOT_LOOP void scaleTo(const float* magnitudes, float* bins, int32_t count) {
    constexpr float kSilence = 1e-30f;
    for (int32_t k = 0; k < count; ++k) {
        const float re = bins[2 * k], im = bins[2 * k + 1];
        const float was = std::sqrt(re * re + im * im);
        const float gain = magnitudes[k] / (was > kSilence ? was : kSilence);
        bins[2 * k] = was > kSilence ? gain * re : magnitudes[k];
        bins[2 * k + 1] = gain * im;
    }
}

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
    m_bins.reset(allocate<std::complex<float>>(n / 2 + 1));
    std::fill_n(m_bins.get(), n / 2 + 1, 0.0f);

    auto* const work = m_work.get();
    auto* const bins = reinterpret_cast<fftwf_complex*>(m_bins.get());
    m_forward = makeFftwPlan([=] { return fftwf_plan_dft_r2c_1d(n, work, bins, FFTW_ESTIMATE); });
    m_inverse = makeFftwPlan([=] { return fftwf_plan_dft_c2r_1d(n, bins, work, FFTW_ESTIMATE); });
}

void FftHelper::forward(const float* in) noexcept {
    std::transform(in, in + m_size, m_window.buffer(), m_work.get(), std::multiplies<>());
    fftwf_execute(m_forward.get());
    m_bins.get()[0] = {m_bins.get()[0].real(), m_bins.get()[m_size / 2].real()};
}

void FftHelper::inverse(float* out) noexcept {
    auto* const bins = m_bins.get();
    bins[m_size / 2] = bins[0].imag();
    bins[0] = bins[0].real();
    fftwf_execute(m_inverse.get());
    const float scale = 1.0f / static_cast<float>(m_size);
    std::transform(m_work.get(), m_work.get() + m_size, out, [=](float x) { return x * scale; });
}

void FftHelper::getMagnitudes(float* out, int32_t bins) const noexcept {
    magnitudes(reinterpret_cast<const float*>(m_bins.get()), out, bins);
}

void FftHelper::getPhases(float* out, int32_t bins) const noexcept {
    phases(reinterpret_cast<const float*>(m_bins.get()), out, bins);
}

void FftHelper::setPolar(const float* magnitudes, const float* phases, int32_t bins) noexcept {
    fromPolar(magnitudes, phases, reinterpret_cast<float*>(m_bins.get()), bins);
}

void FftHelper::setMagnitudes(const float* magnitudes, int32_t bins) noexcept {
    scaleTo(magnitudes, reinterpret_cast<float*>(m_bins.get()), bins);
}

void FftHelper::rotate(const float* turns, int32_t bins) noexcept {
    turnBy(turns, reinterpret_cast<float*>(m_bins.get()), bins);
}

void FftHelper::autocorrelate(float* out, int32_t count) noexcept {
    auto* const bins = m_bins.get();
    const int32_t used = std::clamp(count, 0, m_size) / 2;
    bins[0] = bins[0].real();  // without the value at half the rate
    std::transform(bins, bins + used, bins, [](std::complex<float> bin) { return std::norm(bin); });
    std::fill(bins + used, bins + m_size / 2, 0.0f);
    inverse(out);
}
