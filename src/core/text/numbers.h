#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

// Numbers in files and messages: with a point, whatever the locale.

/// As "%f" prints it: formatNumber(0.5) is "0.500000".
std::string formatNumber(double value, int decimals = 6);

/// Parses the finite number that a text begins with, after blanks; what follows it doesn't matter.
std::optional<double> parseNumber(std::string_view text);
/// The same for whole numbers; one that is too large becomes the largest there is.
std::optional<int32_t> parseInteger(std::string_view text);

/// A saturating conversion that cuts off the fraction. What doesn't fit becomes the nearest integer
/// that there is; what isn't a number becomes 0.
constexpr int32_t toInt(double value) noexcept {
    constexpr auto lowest = std::numeric_limits<int32_t>::min();
    constexpr auto highest = std::numeric_limits<int32_t>::max();
    if (value != value) return 0;
    if (value <= lowest) return lowest;
    return value >= highest ? highest : static_cast<int32_t>(value);
}
