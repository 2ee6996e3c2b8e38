#pragma once

#include <string>

/// The letters A to Z become small, whatever the locale: in Turkish, std::tolower leaves "I" as it
/// is.
inline std::string lowerCase(std::string text) {
    for (char& c : text) {
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    }
    return text;
}
