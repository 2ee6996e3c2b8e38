#pragma once

#include <string>

// Which banks the four tabs show.

inline constexpr int kPresetTabs = 4;

/// "" when the tab has none.
std::string bankOfTab(int tab);
void setBankOfTab(const std::string& bank, int tab);
