/*
 * Turns the lines of an M3U playlist into paths of files that are there. filesOfPlaylist splits
 * the text, fileOfEntry makes a path of each entry, relative ones starting from the folder of the
 * list, and what isn't there is dropped.
 */
#include "media/library/playlist.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "core/files/files.h"
#include "media/library/songImport.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t kLargestList = 4 << 20;

void dropPrefix(std::string& text, std::string_view prefix) {
    if (text.starts_with(prefix)) text.erase(0, prefix.size());
}

std::string percentDecoded(std::string text) {
    // A decoded byte isn't looked at again: "%2541" becomes "%41", not "A". A "%" without two hex
    // digits after it stays as it is.
    for (std::size_t at = 0; at + 2 < text.size(); ++at) {
        unsigned char byte = 0;
        const char* const digits = text.data() + at + 1;
        if (text[at] == '%' && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            text.replace(at, 3, 1, static_cast<char>(byte));
        }
    }
    return text;
}

/// A link counts even if its target is missing, as it does in the library.
bool isThere(const fs::path& file) {
    std::error_code error;
    return fs::is_regular_file(file, error) || fs::is_symlink(file, error);
}

fs::path fileOfEntry(std::string entry, const fs::path& folder) {
    if (entry.starts_with("file://")) {
        dropPrefix(entry, "file://");
        dropPrefix(entry, "localhost");
        return entry.starts_with('/') ? percentDecoded(entry) : "";
    }
    // A backslash is a legal character in names here, so the entry is tried as written before
    // "Rock\a.mp3" is taken for "Rock/a.mp3".
    if (!isThere(folder / entry)) std::ranges::replace(entry, '\\', '/');  // from another system
    return folder / entry;
}

}  // namespace

bool isPlaylist(const fs::path& file) { return fileExt(file) == "m3u" || fileExt(file) == "m3u8"; }

std::vector<fs::path> filesOfPlaylist(const fs::path& list) {
    auto text = readWhole(list, kLargestList);
    if (!text) return {};
    dropPrefix(*text, "\xEF\xBB\xBF");  // the byte order mark
    // Splits at either kind of line end; the empty lines that "\r\n" leaves are skipped below.
    std::ranges::replace(*text, '\r', '\n');
    std::vector<fs::path> files;
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line.starts_with('#')) continue;
        const fs::path file = fileOfEntry(line, list.parent_path()).lexically_normal();
        if (isThere(file)) files.push_back(file);
    }
    return files;
}
