/*
 * Makes a sine tone and measures takes: how late a tone is, how much else the sound holds, and how
 * long a steady signal drops out. findTone() compares with the sine that tone() makes from frame
 * 0, so both need the same hz and rateHz.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

inline std::vector<float> tone(double hz, int rateHz, double seconds) {
    std::vector<float> sound(static_cast<std::size_t>(seconds * rateHz));
    const double step = 2.0 * std::numbers::pi * hz / rateHz;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        sound[i] = static_cast<float>(0.5 * std::sin(step * static_cast<double>(i)));
    }
    return sound;
}

struct FoundTone {
    double lateSeconds;  // less than one wave, or negative
    double restDb;       // what is left beside the tone
};

/// In the last half second, which holds whole waves.
inline FoundTone findTone(std::span<const float> sound, double hz, int rateHz) {
    double s = 0.0, c = 0.0, all = 0.0;
    // The sound must hold at least this many frames, or the unsigned start index of the loop wraps
    // around.
    const auto count = static_cast<std::size_t>(rateHz / 2);
    const double step = 2.0 * std::numbers::pi * hz / rateHz;
    for (std::size_t i = sound.size() - count; i < sound.size(); ++i) {
        s += sound[i] * std::sin(step * static_cast<double>(i));
        c += sound[i] * std::cos(step * static_cast<double>(i));
        all += sound[i] * sound[i];
    }
    if (all == 0.0) return {0.0, 0.0};
    const double found = 2.0 * (s * s + c * c) / static_cast<double>(count);
    // For a sine late by an angle p, s goes with cos p and c with -sin p, so atan2(-c, s) gives p,
    // within half a wave either way. A quarter wave at 1000 Hz gives 0.00025 s.
    return {std::atan2(-c, s) / (2.0 * std::numbers::pi * hz),
            10.0 * std::log10(std::abs(all - found) / all + 1e-15)};
}

/// In a take of a steady 0.5, in frames.
inline std::ptrdiff_t longestHole(const std::vector<float>& taken) {
    const auto isSoft = [](float one) { return one < 0.45f; };
    std::ptrdiff_t longest = 0;
    for (auto from = taken.begin(); from != taken.end();) {
        const auto hole = std::find_if(from, taken.end(), isSoft);
        // With nothing soft left, both iterators are at the end, which adds 0 and ends the loop.
        // 0.5, 0.1, 0.2, 0.5 gives 2.
        from = std::find_if_not(hole, taken.end(), isSoft);
        longest = std::max(longest, from - hole);
    }
    return longest;
}
