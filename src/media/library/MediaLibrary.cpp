#include "media/library/MediaLibrary.h"

#include <algorithm>
#include <map>

#include "core/events/notifications.h"
#include "media/library/MusicItem.h"

namespace fs = std::filesystem;

namespace {

std::map<fs::path, MediaLibrary>& libraries() {
    static std::map<fs::path, MediaLibrary> all;
    return all;
}

}  // namespace

MediaLibrary::MediaLibrary(const fs::path& folder) : m_monitor(folder) { reloadSongList(); }

const std::vector<SongInfo>& MediaLibrary::songListOfPath(const fs::path& folder) {
    return libraries().try_emplace(folder, folder).first->second.m_bufferedSongList;
}

std::vector<SongInfo> MediaLibrary::songListOfExtensions(const std::vector<std::string>& extensions,
                                                         const fs::path& folder) {
    std::vector<SongInfo> songs;
    for (const SongInfo& song : songListOfPath(folder)) {
        const auto fits = [&](const auto& one) { return song.localPath.extension() == "." + one; };
        if (std::ranges::any_of(extensions, fits)) songs.push_back(song);
    }
    return songs;
}

void MediaLibrary::checkChangeImmedately() {
    for (auto& [folder, library] : libraries()) {
        if (!library.m_monitor.checkChangeImmedately()) continue;
        library.reloadSongList();
        postNotification({kSongListChanged, folder.string(), {}});
    }
}

double MediaLibrary::lengthOf(const fs::path& file) {
    return MusicItem::read(file).playbackDuration;
}

void MediaLibrary::reloadSongList() {
    m_bufferedSongList.clear();
    const fs::path& folder = m_monitor.path();
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied,
                                           error);
    for (; !error && entry != fs::end(entry); entry.increment(error)) {
        const fs::path& file = entry->path();
        m_bufferedSongList.push_back({file.lexically_relative(folder), file, lengthOf(file)});
    }
}
