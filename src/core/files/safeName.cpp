/*
 * Makes one path component of a text: safeName() refuses what doesn't fit, while withoutSlashes()
 * only replaces separators and checks nothing else.
 */
#include "core/files/safeName.h"

#include <algorithm>

#include "core/text/formatWide.h"

std::optional<std::string> safeName(std::string_view name) {
    const auto isUnsafe = [](char c) {
        // Without the cast, bytes of UTF-8 letters such as 0xC3 would be negative where char is
        // signed, and count as control characters.
        return static_cast<unsigned char>(c) < ' ' || c == 0x7F || c == '/' || c == '\\';
    };
    if (name.size() > 200 || name == "." || name == "..") return std::nullopt;
    if (name.find_first_not_of(' ') == name.npos) return std::nullopt;
    if (std::any_of(name.begin(), name.end(), isUnsafe)) return std::nullopt;
    if (!isUtf8(name)) return std::nullopt;
    return std::string(name);
}

std::string withoutSlashes(std::string name) {
    std::ranges::replace_if(
        name, [](char c) { return c == '/' || c == '\\'; }, '-');
    return name;
}
