#pragma once

#include <filesystem>
#include <vector>

/// Whether its name says that it is an M3U playlist.
bool isPlaylist(const std::filesystem::path& file);

/// The files on this machine that a playlist names, in its order.
std::vector<std::filesystem::path> filesOfPlaylist(const std::filesystem::path& list);
