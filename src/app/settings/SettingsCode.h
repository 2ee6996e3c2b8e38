#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/settings/SettingsDescription.h"

/// What a description file can't say about a row. Everything is optional.
struct SettingsRowCode {
    std::function<bool()> isShown = {};
    std::function<std::string()> title = {};
    std::function<std::string()> detail = {};
    std::function<std::string()> text = {};  // at the end of the row
    std::function<std::vector<SettingsChoice>()> choices = {};
    std::function<void()> tapped = {};
};

/// By the key of the row.
using SettingsCode = std::map<std::string, SettingsRowCode>;
