#pragma once

#include <string>
#include <string_view>

/// Formats like the wide printf family, with a point in numbers whatever the locale.
/// At most 2,046 characters. "%s" takes a narrow UTF-8 string, "%ls" a wide one.
std::wstring formatWide(const wchar_t* format, ...);

std::string toUtf8(std::wstring_view text);
std::wstring fromUtf8(std::string_view text);
/// Strictly: no surrogates, and no character written longer than it need be.
bool isUtf8(std::string_view text);
