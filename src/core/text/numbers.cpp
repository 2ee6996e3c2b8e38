/*
 * Converts numbers to and from text with to_chars and from_chars, which ignore the locale. Both
 * parsers first let atNumber skip what from_chars wouldn't take, then read as far as the number
 * goes. They part on overflow: parseNumber gives nothing, parseInteger the nearest limit.
 */
#include "core/text/numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace {

/// Where the number begins: from_chars takes neither blanks nor a plus sign.
std::string_view atNumber(std::string_view text) {
    const std::size_t start = text.find_first_not_of(" \t\r\n\v\f");
    if (start == text.npos) return {};
    text.remove_prefix(start);
    // The plus of "+-5" stays, so that from_chars refuses the text instead of reading -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    return text;
}

}  // namespace

std::string formatNumber(double value, int decimals) {
    char digits[512];  // the largest double has 309 before the point
    // With decimals capped at 100, a sign, 309 digits, the point and the decimals take 411
    // characters at most, so the buffer suffices.
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed,
                                   decimals < 100 ? decimals : 100);
    return {digits, end.ptr};
}

std::optional<double> parseNumber(std::string_view text) {
    text = atNumber(text);
    double value = 0.0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars also reads "inf" and "nan", hence the second test; "1e999" fails the first.
    if (read.ec != std::errc() || !std::isfinite(value)) return std::nullopt;
    return value;
}

std::optional<int32_t> parseInteger(std::string_view text) {
    text = atNumber(text);
    int32_t value = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
    if (read.ec == std::errc::invalid_argument) return std::nullopt;
    if (read.ec == std::errc()) return value;
    using Limits = std::numeric_limits<int32_t>;
    // On overflow from_chars leaves value as it was, so the sign comes from the text:
    // "-99999999999" gives -2147483648. The text can't be empty here, as that is an invalid
    // argument.
    return text.front() == '-' ? Limits::min() : Limits::max();
}
