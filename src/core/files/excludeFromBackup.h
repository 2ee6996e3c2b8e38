#pragma once

#include <filesystem>

/// Asks backup programs to leave out a file or folder that exists. False if its disk can't keep
/// that in mind.
bool excludeFromBackup(const std::filesystem::path& path);
