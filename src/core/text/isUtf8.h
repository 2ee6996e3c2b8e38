#pragma once

#include <string_view>

/// Strictly: no surrogates, and no character written longer than it need be.
bool isUtf8(std::string_view text);
