#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers in files and messages: with a point, whatever the locale.

/// As "%f" prints it: formatNumber(0.5) is "0.500000".
std::string formatNumber(double value, int decimals = 6);

/// The finite number that a text begins with, after blanks; what follows it doesn't matter.
std::optional<double> parseNumber(std::string_view text);
/// The same for whole numbers; one that is too large becomes the largest there is.
std::optional<int32_t> parseInteger(std::string_view text);

/// Cuts off the fraction; what doesn't fit becomes the nearest that does, and what is no number 0.
int32_t saturatedInt(double value) noexcept;
