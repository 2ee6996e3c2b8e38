#pragma once

#include <span>
#include <vector>

/// An impulse response taken at `rateHz`, for the current rate: as loud as before, and at most
/// `most` taps of it. Without a known rate (0 or less) it is used tap for tap.
std::vector<float> atCurrentRate(std::span<const float> response, float rateHz, std::size_t most);
