/*
 * Keeps a list of songs in memory for each folder that was asked for. The first request scans the
 * folder with its subfolders, and later ones get the stored list. `checkChangeImmedately` is to be
 * called repeatedly: it asks each library's monitor, rescans where something changed, and then
 * notifies.
 */
#include "media/library/MediaLibrary.h"

#include <algorithm>
#include <map>

#include "core/events/notifications.h"
#include "core/files/folders.h"
#include "media/SamplerFileReader.h"
#include "media/library/MusicItem.h"

namespace fs = std::filesystem;

namespace {

std::map<fs::path, MediaLibrary>& libraries() {
    // A map doesn't move its entries when others are added, so a list returned by reference stays
    // in place. A rescan still replaces its contents.
    static std::map<fs::path, MediaLibrary> all;
    return all;
}

}  // namespace

MediaLibrary::MediaLibrary(const fs::path& folder) : m_monitor(folder) { reloadSongList(); }

const std::vector<SongInfo>& MediaLibrary::songListOfPath(const fs::path& folder) {
    // Builds, and so scans, a library just for a folder that has none yet.
    return libraries().try_emplace(folder, folder).first->second.m_bufferedSongList;
}

std::vector<SongInfo> MediaLibrary::songListOfExtensions(const std::vector<std::string>& extensions,
                                                         const fs::path& folder) {
    std::vector<SongInfo> songs;
    for (const SongInfo& song : songListOfPath(folder)) {
        // The extensions come without their dot: "mp3" fits "a.mp3".
        const auto fits = [&](const auto& one) { return song.localPath.extension() == "." + one; };
        if (std::ranges::any_of(extensions, fits)) songs.push_back(song);
    }
    return songs;
}

void MediaLibrary::checkChangeImmedately() {
    for (auto& [folder, library] : libraries()) {
        if (!library.m_monitor.checkChangeImmedately()) continue;
        library.reloadSongList();
        // Posted after the reload, so that whoever asks for the list in response gets the new one.
        postNotification({kSongListChanged, folder.string(), {}});
    }
}

double MediaLibrary::lengthOf(const fs::path& file) {
    if (file.extension() != ".sam") return MusicItem::read(file).playbackDuration;
    const auto take = SamplerFileReader::open(file);
    // `open` refuses rates of 0 or less, so the division holds: 96,000 samples at 48,000 Hz last 2
    // seconds. A take that can't be opened counts as 0.
    return take ? static_cast<double>((*take)->getLength()) / (*take)->getSampleRate() : 0.0;
}

void MediaLibrary::reloadSongList() {
    m_bufferedSongList.clear();
    addAllIn(m_monitor.path());
}

void MediaLibrary::addAllIn(const fs::path& folder) {
    for (const std::string& name : namesIn(folder)) {
        const fs::path file = folder / name;
        // Folders get an entry too, ahead of their contents. The first path is relative to the
        // library's top folder, also for files further down.
        m_bufferedSongList.push_back(
            {file.lexically_relative(m_monitor.path()), file, lengthOf(file)});
        std::error_code error;
        // Looks at the link itself, not its target, so a link back to a parent folder can't make
        // this recurse forever.
        if (fs::is_directory(fs::symlink_status(file, error))) addAllIn(file);
    }
}
