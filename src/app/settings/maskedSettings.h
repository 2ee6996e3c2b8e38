#pragma once

#include <map>
#include <string>

/// What stands in the masked rows of all panes, by key. It is never written to a file, and no
/// observer of settings hears of it. Whoever has used a password erases it. Main thread.
inline std::map<std::string, std::string>& maskedSettings() {
    static std::map<std::string, std::string> texts;
    return texts;
}
