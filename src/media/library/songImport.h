#pragma once

#include <filesystem>
#include <string>

#include "core/Result.h"
#include "media/library/MusicItem.h"

/// The extension in small letters, without its dot.
std::string fileExt(const std::filesystem::path& file);

/// Whether the music library lists files of such a name.
bool isListedSong(const std::filesystem::path& file);

/// Whoever takes a song from the library asks this first. The reason is meant for the player.
Result<void> checkImport(const MusicItem& song);

/// Copies a song that can be played, which is found out first: another one keeps its place.
Result<void> copySong(const std::filesystem::path& from, const std::filesystem::path& to);

/// The title as a name for a file, without an extension: "/" becomes "-" and what is too long is
/// cut. "Untitled" if it still isn't a safe name.
std::string fileNameOfTitle(std::string_view title);

/// Where the song player keeps its copy of a song: in the temporary folder, under its title.
std::filesystem::path exportPathOf(const MusicItem& song);
