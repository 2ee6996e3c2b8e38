#pragma once

#include <span>

/// The largest magnitude in a block; 0 in an empty one.
float peakOf(std::span<const float> block) noexcept;
