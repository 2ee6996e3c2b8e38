#pragma once

#include <algorithm>
#include <array>
#include <numeric>

/// How much a spectrum has grown since the frame before, summed over the bins that grew. It leaps
/// when a note is struck.
template <std::size_t Bins>
float spectralFlux(const std::array<float, Bins>& now,
                   const std::array<float, Bins>& before) noexcept {
    std::array<float, 8> sums = {};  // side by side, for vector lanes
    static_assert(Bins % sums.size() == 0);
    for (std::size_t k = 0; k < Bins; k += sums.size()) {
        for (std::size_t lane = 0; lane < sums.size(); ++lane) {
            sums[lane] += std::max(0.0f, now[k + lane] - before[k + lane]);
        }
    }
    return std::accumulate(sums.begin(), sums.end(), 0.0f);
}
