#pragma once

#include <filesystem>
#include <stop_token>
#include <string>
#include <vector>

#include "media/library/DirectoryChangeMonitor.h"
#include "media/library/MusicItem.h"

/// An album, the songs of an artist, or a playlist.
struct MusicCollection {
    std::string id;  // the same when the library is read again
    std::string title;
    std::vector<MusicItem> items;  // in the order in which they are meant to be heard
};

/// What lay in the player's music folder and below it when it was read.
struct MusicLibrary {
    /// Takes a while: not on the main thread. What can't be looked into is left out.
    static MusicLibrary read(const std::filesystem::path& folder, std::stop_token stop = {});

    std::vector<MusicItem> songs;  // by their paths
    std::vector<MusicCollection> albums;
    std::vector<MusicCollection> artists;
    std::vector<MusicCollection> playlists;
    std::vector<DirectoryChangeMonitor> folders;
};

/// Whether something has come to one of the folders or gone from it since the last look.
bool anyHasChanged(std::vector<DirectoryChangeMonitor>& folders);
