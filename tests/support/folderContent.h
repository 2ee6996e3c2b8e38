/*
 * Turns a folder into a map and a map into a folder, so that whole trees of files can be laid out
 * and compared as values.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string>

/// The bytes of files by their paths below a folder.
using FolderContent = std::map<std::string, std::string>;

// Gives an empty string for a file that cannot be opened, just as for an empty one.
inline std::string bytesOf(const std::filesystem::path& file) {
    return (std::ostringstream() << std::ifstream(file, std::ios::binary).rdbuf()).str();
}

inline FolderContent contentOf(const std::filesystem::path& folder) {
    FolderContent content;
    for (const auto& one : std::filesystem::recursive_directory_iterator(folder)) {
        // Folders get no entry of their own, so an empty one goes unseen.
        if (!one.is_directory()) content[one.path().lexically_relative(folder)] = bytesOf(one);
    }
    return content;
}

inline void fillFolder(const std::filesystem::path& folder, const FolderContent& content) {
    for (const auto& [name, bytes] : content) {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream(folder / name, std::ios::binary) << bytes;
    }
}
