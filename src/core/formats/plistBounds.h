#pragma once

#include <string_view>

inline constexpr int kDeepestPlist = 32;

/// Whether libplist can be given these bytes. It recurses without a limit and unfolds shared
/// references, so that a few hundred bytes could keep it busy for ever.
bool isBoundedPlist(std::string_view bytes);
