/*
 * Runs double-precision real FFTs in memory owned by a work area, and keeps finished areas for
 * reuse. A caller takes an area from the pool, passes it to the transforms and releases it; the
 * transforms copy the caller's array in and the result back out. The free lists are shared between
 * threads under one lock.
 */
#include "dsp/fft/RealFft.h"

#include <algorithm>
#include <array>
#include <vector>

namespace {

struct FreeAreas {
    CppLock lock;
    std::array<std::vector<std::unique_ptr<FftWorkArea>>, 31> bySize;
};

/// It is never freed: other libraries clean up FFTW, and then its plans can't be destroyed.
FreeAreas& freeAreas() {
    static auto& areas = *new FreeAreas;
    return areas;
}

}  // namespace

// The transforms run in place, so the memory must hold size / 2 + 1 complex bins, two doubles more
// than the samples. The size is set before the allocation that uses it.
FftWorkArea::FftWorkArea(int32_t log2Size)
    : log2Size(log2Size),
      size(1 << log2Size),
      scale(2.0 / size),
      m_bins(static_cast<std::complex<double>*>(
          fftw_malloc(sizeof(std::complex<double>) * (size / 2 + 1)))) {
    auto* const samples = reinterpret_cast<double*>(m_bins.get());
    auto* const bins = reinterpret_cast<fftw_complex*>(m_bins.get());
    m_forward =
        makeFftwPlan([&] { return fftw_plan_dft_r2c_1d(size, samples, bins, FFTW_ESTIMATE); });
    m_inverse =
        makeFftwPlan([&] { return fftw_plan_dft_c2r_1d(size, bins, samples, FFTW_ESTIMATE); });
}

std::unique_ptr<FftWorkArea> FftWorkPool::get(int32_t log2Size) {
    log2Size = std::clamp(log2Size, 1, 30);
    {
        const ScopeLock hold(freeAreas().lock);
        auto& free = freeAreas().bySize[log2Size];
        if (!free.empty()) {
            auto area = std::move(free.back());
            free.pop_back();
            return area;
        }
    }
    // Built after the pool's lock is let go, so that slow planning doesn't hold up other callers.
    return std::make_unique<FftWorkArea>(log2Size);
}

// The area must not be null, since its size picks the list.
void FftWorkPool::release(std::unique_ptr<FftWorkArea> area) {
    const ScopeLock hold(freeAreas().lock);
    auto& free = freeAreas().bySize[area->log2Size];
    free.push_back(std::move(area));
}

void RealFft::transform(FftWorkArea& area, int direction, double* a) noexcept {
    direction > 0 ? forward(area, a) : inverse(area, a);
}

// FFTW's sine parts have the other sign.

void RealFft::forward(FftWorkArea& area, double* a) noexcept {
    const auto* const bins = area.m_bins.get();
    std::copy_n(a, area.size, reinterpret_cast<double*>(area.m_bins.get()));
    fftw_execute(area.m_forward.get());
    a[0] = bins[0].real();
    a[1] = bins[area.size / 2].real();
    for (int32_t k = 1; k < area.size / 2; ++k) {
        a[2 * k] = bins[k].real();
        a[2 * k + 1] = -bins[k].imag();
    }
}

// FFTW returns size times the samples; half of that leaves size / 2, which the area's scale
// removes. With size 4, {1, -1, 0, 1} becomes {0, 2, 0, 0}, and times 0.5 it is {0, 1, 0, 0}.
void RealFft::inverse(FftWorkArea& area, double* a) noexcept {
    auto* const bins = area.m_bins.get();
    bins[0] = a[0];
    bins[area.size / 2] = a[1];
    for (int32_t k = 1; k < area.size / 2; ++k) bins[k] = {a[2 * k], -a[2 * k + 1]};
    fftw_execute(area.m_inverse.get());
    const auto* const samples = reinterpret_cast<const double*>(bins);
    std::transform(samples, samples + area.size, a, [](double sample) { return sample / 2; });
}
