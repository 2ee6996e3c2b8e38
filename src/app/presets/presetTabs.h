#pragma once

#include <string>

// Which banks the four tabs show. The first is the factory's at first; the others are the player's.

inline constexpr int kPresetTabs = 4;

/// "" for a tab that has none yet.
std::string bankOfTab(int tab);
void setBankOfTab(const std::string& bank, int tab);
/// Gives every tab a bank that exists. Presets from before there were banks go into the second's.
void fillPresetTabs();
