/*
 * Walks through a music folder, reads its songs and sorts them into albums, artists and playlists.
 * Walk fills the songs and the monitors and gathers playlist files; these are resolved after the
 * walk, when the songs they may name are known. A stop request ends the walk early and leaves a
 * library that is partly filled.
 */
#include "media/library/MusicLibrary.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "core/files/folders.h"
#include "media/library/playlist.h"
#include "media/library/songImport.h"

namespace fs = std::filesystem;

namespace {

/// Walks through the folders, each once, wherever links lead.
struct Walk {
    void enter(const fs::path& folder) {
        std::error_code error;
        // The canonical path is the same by whichever link one arrives, so a link to a folder
        // further up ends here instead of going round forever.
        if (!seen.insert(fs::canonical(folder, error)).second) return;
        // This look comes before the names are read, so that a file arriving meanwhile counts as a
        // change in anyHasChanged.
        library.folders.emplace_back(folder).checkChangeImmedately();
        for (const std::string& name : namesIn(folder)) {
            if (stop.stop_requested()) return;
            if (!name.starts_with('.')) take(folder / name);
        }
    }
    void take(const fs::path& entry) {
        std::error_code error;
        const fs::file_status status = fs::status(entry, error);
        if (fs::is_directory(status)) return enter(entry);
        // Pipes, sockets and devices could block a reader. A link without a target isn't "other",
        // so it is still listed, under its own name.
        if (fs::is_other(status)) return;
        if (isListedSong(entry)) library.songs.push_back(MusicItem::read(entry));
        if (isPlaylist(entry)) playlists.push_back(entry);
    }

    MusicLibrary& library;
    std::stop_token stop;
    std::set<fs::path> seen = {};
    std::vector<fs::path> playlists = {};
};

/// The key of a song is the title of its collection, and what else tells two collections apart.
using Key = std::pair<std::string, std::string>;

// Sorts a copy, so the library's songs keep their order. Within an artist, songs come album by
// album, then by disc and track; equal ones stay in the order of their paths. The map puts the
// collections in the order of their keys.
std::vector<MusicCollection> grouped(std::vector<MusicItem> songs, Key (*keyOf)(const MusicItem&)) {
    std::ranges::stable_sort(songs, {}, [](const MusicItem& song) {
        return std::tie(song.albumTitle, song.disc, song.track);
    });
    std::map<Key, std::vector<MusicItem>> groups;
    for (MusicItem& song : songs) groups[keyOf(song)].push_back(std::move(song));
    std::vector<MusicCollection> collections;
    for (auto& [key, items] : groups) {
        // Tags have no line breaks after oneLine, so two different keys can't give the same id.
        collections.push_back({key.first + '\n' + key.second, key.first, std::move(items)});
    }
    return collections;
}

void addPlaylists(const Walk& walk) {
    std::map<fs::path, MusicItem> known;
    // filesOfPlaylist returns normalized paths, so the keys must be normalized too, or songs
    // already read would be read again.
    for (const MusicItem& song : walk.library.songs) known[song.file.lexically_normal()] = song;
    for (const fs::path& list : walk.playlists) {
        MusicCollection collection{list.string(), oneLine(list.stem().string(), 255), {}};
        for (const fs::path& file : filesOfPlaylist(list)) {
            if (walk.stop.stop_requested()) return;
            if (!isListedSong(file)) continue;
            // A playlist may name songs outside the folder. They are read here once, however many
            // lists name them, and don't join the library's songs.
            if (!known.contains(file)) known[file] = MusicItem::read(file);
            collection.items.push_back(known[file]);
        }
        walk.library.playlists.push_back(std::move(collection));
    }
}

}  // namespace

MusicLibrary MusicLibrary::read(const fs::path& folder, std::stop_token stop) {
    MusicLibrary library;
    Walk walk{library, std::move(stop)};
    walk.enter(folder);
    addPlaylists(walk);
    library.albums = grouped(library.songs, [](const MusicItem& song) {
        return Key{song.albumTitle, song.albumArtist};
    });
    library.artists = grouped(library.songs, [](const MusicItem& song) {
        return Key{song.artist, ""};
    });
    return library;
}

bool anyHasChanged(std::vector<DirectoryChangeMonitor>& folders) {
    // Counts rather than stopping at the first hit: each monitor has to take its look, or the
    // others would report the same round of changes at later calls.
    return std::ranges::count_if(folders, &DirectoryChangeMonitor::checkChangeImmedately) > 0;
}
