/*
 * Computes the places of tiles in a row and judges what a drag means, from numbers alone and
 * without any state. reorderStep() runs the layout twice, before and after a supposed exchange,
 * and compares the distances.
 */
#include "screens/chain/strip/stripLayout.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

std::vector<double> stripLayout(const std::vector<double>& widths, double room, double minGap) {
    const double taken = std::accumulate(widths.begin(), widths.end(), 0.0);
    // There is one gap more than tiles, for both ends. Three tiles of 100 in 500 get gaps of 50
    // and stand at 50, 200 and 350.
    const double gap = std::max(minGap, (room - taken) / (static_cast<double>(widths.size()) + 1));
    std::vector<double> lefts;
    double left = gap;
    for (const double width : widths) {
        lefts.push_back(left);
        left += width + gap;
    }
    return lefts;
}

int reorderStep(const std::vector<double>& widths, double room, double minGap, int place,
                double left) {
    const auto at = static_cast<std::size_t>(place);
    const double rest = stripLayout(widths, room, minGap)[at];
    const int other = left > rest ? place + 1 : place - 1;
    if (other < 0 || other >= static_cast<int>(widths.size())) return place;
    // Widths differ, so the neighbour's edge isn't the target. With 100 and 200 in 600, the first
    // tile rests at 100 and would land at 400: it changes places beyond 250.
    std::vector<double> exchanged = widths;
    std::swap(exchanged[at], exchanged[static_cast<std::size_t>(other)]);
    const double there = stripLayout(exchanged, room, minGap)[static_cast<std::size_t>(other)];
    return std::abs(left - rest) > std::abs(there - left) ? other : place;
}

bool dragToggle(double lift, bool isOn) {
    if (lift > 0.65) return false;
    return lift < 0.35 || isOn;
}
