#pragma once

#include <array>

/// The styles under which presets are shared, in the order shown. The service gets these texts.
inline constexpr std::array kPresetCategories = {"Acoustic", "Alternative", "Bass",   "Blues",
                                                 "Country",  "Funk",        "Jazz",   "Metal",
                                                 "Pop",      "R&B",         "Reggae", "Rock"};
