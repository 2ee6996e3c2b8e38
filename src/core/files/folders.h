#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// Where things are kept, after the XDG base directories: setting XDG_DATA_HOME, XDG_CONFIG_HOME,
// XDG_STATE_HOME and XDG_CACHE_HOME moves them all. Each folder is made when it is asked for.

/// What the player made: presets, songs, recordings.
std::filesystem::path docPath();
/// What the program keeps for the player: learned controls, loops in the making.
std::filesystem::path libPath();
/// Settings.
std::filesystem::path configPath();
/// Records of what happened.
std::filesystem::path statePath();
/// What can be made again.
std::filesystem::path cachePath();
/// Work files, of no use after the program ends.
std::filesystem::path tmpPath();

/// For main(), before any other thread runs. Whatever root makes from then on, by any library,
/// belongs to the owner of the home: started once with sudo, the program must not lock the player
/// out of his own files. Root's right to open every file and device stays.
void makeFilesAsOwnerOfHome();

/// What the program ships with. Found from the program's own place, in the source tree as well as
/// installed; VOXARI_RESOURCES names another folder.
std::filesystem::path resourcePath();

/// What lies in a folder and ends in `extension`, without it, as a player sorts names: "Bank 2"
/// before "Bank 10". Nothing if the folder can't be read.
std::vector<std::string> namesIn(const std::filesystem::path& folder,
                                 std::string_view extension = {});
