/*
 * Decides by extension and by trial opening which songs can be taken from the library, and makes
 * names for their copies. The checks build on fileExt, so "Song.MP3" and "song.mp3" are treated
 * alike.
 */
#include "media/library/songImport.h"

#include <algorithm>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "core/text/lowerCase.h"
#include "media/AudioFileReader.h"

namespace fs = std::filesystem;

namespace {

constexpr char kUnsupported[] = "Unsupported format";
constexpr char kProtected[] =
    "The Song is under digital rights management, so it cannot be copied.";
constexpr char kInTheCloud[] =
    "The Song is in the cloud or still downloading. Please make it available offline in your music "
    "folder or try again later.";

// In small letters and without dots, as fileExt returns them. "m4p" is listed although it may not
// open; checkImport finds that out.
constexpr std::string_view kSongKinds[] = {"m4a",  "mp3", "aif",  "aiff", "wav",
                                           "flac", "ogg", "opus", "wma",  "m4p"};

}  // namespace

std::string fileExt(const fs::path& file) {
    return lowerCase(file.extension().string().erase(0, 1));
}

bool isListedSong(const fs::path& file) { return std::ranges::count(kSongKinds, fileExt(file)); }

Result<void> checkImport(const MusicItem& song) {
    std::error_code error;
    // is_symlink looks at the link itself, exists at its target: both together tell a link that
    // leads nowhere. This comes first, as such a link has a fitting name and would pass the next
    // check.
    if (fs::is_symlink(song.file, error) && !fs::exists(song.file, error)) {
        return Failure{kInTheCloud};
    }
    if (!isListedSong(song.file)) return Failure{kUnsupported};
    // Shops sell them, and most are encrypted.
    if (fileExt(song.file) == "m4p" && !AudioFileReader::open(song.file)) {
        return Failure{kProtected};
    }
    return {};
}

Result<void> copySong(const fs::path& from, const fs::path& to) {
    const auto song = AudioFileReader::open(from, 0, 0, CutFile::IsPlayed);
    // The copy starts after the song has been opened, so one that can't be opened leaves the
    // target untouched.
    return song ? copyFile(from, to) : Failure{song.error()};
}

std::string fileNameOfTitle(std::string_view title) {
    // In bytes. It leaves room for the extension below the usual limit of 255 for a file name.
    constexpr std::size_t kLongestName = 200;
    return safeName(withoutSlashes(oneLine(title, kLongestName))).value_or("Untitled");
}

fs::path exportPathOf(const MusicItem& song) {
    const std::string extension = fileExt(song.file);
    return tmpPath() /
           (fileNameOfTitle(song.title) + '.' + (extension == "aif" ? "aiff" : extension));
}
