#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "core/Result.h"

// A pack as a ZIP archive, with one entry for each file of its folder.

/// Takes the regular files of the folder, and follows no link.
Result<void> packArchive(const std::filesystem::path& folder, const std::filesystem::path& archive);

/// Writes the texts and pictures of a stranger's archive into an empty folder. Links and entries
/// whose names are no plain file names are skipped. After a failure a part may have been written.
Result<void> unpackArchive(const std::filesystem::path& archive,
                           const std::filesystem::path& folder);

/// In the archive's order; none if it can't be read.
std::vector<std::string> fileNamesInZip(const std::filesystem::path& archive);
void forEachFileNameInZip(const std::filesystem::path& archive,
                          const std::function<void(const std::string& name, bool& stop)>& visit);
Result<std::string> dataOfFile(const std::string& name, const std::filesystem::path& archive);
