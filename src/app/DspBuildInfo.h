#pragma once

#include <cstdint>
#include <string>

/// When and from what this program was built.
struct DspBuildInfo {
    int32_t configType;     // 1 for a debug build, 2 for a release build
    std::string buildDate;  // "Jan 02 2024"
    std::string buildTime;  // "12:34:56"
    std::string revision;
    std::string version;
};
DspBuildInfo getDspBuildInfo();

/// Writes it, and the program's version, into the settings, where "About" and reports find them.
void recordBuildInfo();
