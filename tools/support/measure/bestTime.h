#pragma once

#include <algorithm>
#include <chrono>

/// What a piece of work takes by itself, in ns: the best of many turns, as other programs don't
/// count.
template <class Work>
double bestNanoseconds(const Work& work) {
    double best = 1e9;
    for (int turn = 0; turn < 300; ++turn) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < 20; ++i) work();
        const std::chrono::duration<double, std::nano> taken =
            std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count() / 20);
    }
    return best;
}
