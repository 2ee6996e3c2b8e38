#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "media/library/DirectoryChangeMonitor.h"

/// Posted when a list was read anew; the sender is its folder.
inline constexpr char kSongListChanged[] = "MediaLibrarySongListChangedEvent";

struct SongInfo {
    std::filesystem::path localPath;  // from the listed folder on
    std::filesystem::path fullPath;
    double timeDuration = 0.0;  // seconds; 0 if it can't be told
};

/// Keeps a list of all that lies in a folder and below it. Main thread.
class MediaLibrary {
public:
    /// There is one list for each folder, made at the first call and kept from then on.
    static const std::vector<SongInfo>& songListOfPath(const std::filesystem::path& folder);
    /// Those whose extension, without its dot, is one of these to the letter.
    static std::vector<SongInfo> songListOfExtensions(const std::vector<std::string>& extensions,
                                                      const std::filesystem::path& folder);
    /// Reads the lists of folders that have changed, and posts kSongListChanged for each. Whoever
    /// shows a list calls it every DirectoryChangeMonitor::kInterval, and after changing a folder.
    static void checkChangeImmedately();
    /// In seconds, from the headers; 0 for what is neither an audio file nor a take of the looper.
    static double lengthOf(const std::filesystem::path& file);

    explicit MediaLibrary(const std::filesystem::path& folder);

private:
    void reloadSongList();
    void addAllIn(const std::filesystem::path& folder);

    DirectoryChangeMonitor m_monitor;
    std::vector<SongInfo> m_bufferedSongList;
};
