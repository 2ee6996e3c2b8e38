/*
 * Packs the files of a folder into a zip archive, unpacks the wanted ones from an archive, and
 * looks up single entries. Unpacking filters by name first, then checks the content of each entry
 * before writing it. It stops at the first failure and leaves the files written so far, so the
 * caller has to clear the folder. Every archive is opened under the same limits.
 */
#include "packs/exchange/packArchive.h"

#include <algorithm>
#include <fstream>
#include <set>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "core/formats/zip.h"
#include "core/text/formatWide.h"
#include "packs/storage/OlvexAmpPack.h"

namespace fs = std::filesystem;

namespace {

// At most 256 entries and 64 MiB.
constexpr ZipLimits kLimits{.entries = 256, .bytes = 64 << 20};

bool isPlainName(const std::string& name) {
    return safeName(name) && !name.starts_with('.') && name.find("..") == name.npos;
}

bool isText(const std::string& name) { return name.ends_with(".json") || name.ends_with(".xml"); }

/// These two are read whenever the pack is shown, and hold a few hundred bytes.
bool isDescription(const std::string& name) {
    return name == "meta.json" || name == "template.json";
}

/// Without waiting for the disk: nobody wants the file after a power cut.
Result<void> writeScratch(const fs::path& file, const std::string& content) {
    std::ofstream out(file, std::ios::binary);
    out.write(content.data(), std::ssize(content));
    // Closed before the check, so that an error in writing out the last buffered bytes is noticed
    // too.
    out.close();
    return out ? Result<void>() : systemFailure();
}

Result<void> unpackEntry(ZipReader& zip, std::size_t index, const fs::path& folder) {
    const std::string& name = zip.entries()[index].name;
    // Descriptions may have 256 KiB, other files the general limit.
    const auto content = zip.read(index, isDescription(name) ? 256 << 10 : kMostFileBytes);
    if (!content) return Failure{content.error()};
    if (isText(name) && !isUtf8(*content)) {
        // Were a document left out, that of an older pack would play in its place.
        if (name.ends_with(".json")) return Failure{name + " is no UTF-8 text."};
        // An XML file that isn't UTF-8 is left out, and the rest of the pack is still unpacked.
        return {};
    }
    // Parsed only to find errors now; the file is written with its bytes unchanged.
    if (isDescription(name)) {
        if (const auto read = parsePackJson(*content); !read) return Failure{read.error()};
    }
    return writeScratch(folder / name, *content);
}

}  // namespace

Result<void> packArchive(const fs::path& folder, const fs::path& archive) {
    ZipWriter zip(archive);
    for (const std::string& name : namesIn(folder)) {
        std::error_code ignored;
        // Asks about the entry itself and doesn't follow links, so a link is skipped even if it
        // leads to a regular file.
        if (!fs::is_regular_file(fs::symlink_status(folder / name, ignored))) continue;
        const auto content = readWhole(folder / name, kLimits.bytes);
        if (!content) return Failure{content.error()};
        if (auto added = zip.add(name, *content); !added) return added;
    }
    return zip.finish();
}

Result<void> unpackArchive(const fs::path& archive, const fs::path& folder) {
    auto zip = ZipReader::open(archive, kLimits);
    if (!zip) return Failure{zip.error()};
    std::set<std::string> seen;
    for (std::size_t index = 0; index < zip->entries().size(); ++index) {
        const auto& [name, isLink] = zip->entries()[index];
        const bool isWanted = isPlainName(name) && (isText(name) || name.ends_with(".png"));
        // Of several entries with one name the first wanted one wins. Links and unwanted names are
        // sorted out before the insertion, so a link "a.png" doesn't block a real "a.png" after
        // it.
        if (isLink || !isWanted || !seen.insert(name).second) continue;
        if (auto unpacked = unpackEntry(*zip, index, folder); !unpacked) return unpacked;
    }
    return {};
}

// Lists all entries, also those that unpackArchive() passes over. An archive that can't be opened
// gives an empty list, just like one without entries.
std::vector<std::string> fileNamesInZip(const fs::path& archive) {
    std::vector<std::string> names;
    if (const auto zip = ZipReader::open(archive, kLimits)) {
        for (const ZipEntry& entry : zip->entries()) names.push_back(entry.name);
    }
    return names;
}

void forEachFileNameInZip(const fs::path& archive,
                          const std::function<void(const std::string&, bool&)>& visit) {
    bool stop = false;
    // The names are collected beforehand, so the reader is gone by the time the first visit runs.
    for (const std::string& name : fileNamesInZip(archive)) {
        visit(name, stop);
        if (stop) return;
    }
}

Result<std::string> dataOfFile(const std::string& name, const fs::path& archive) {
    auto zip = ZipReader::open(archive, kLimits);
    if (!zip) return Failure{zip.error()};
    const auto& entries = zip->entries();
    const auto found = std::ranges::find(entries, name, &ZipEntry::name);
    if (found == entries.end()) return Failure{"The archive has no " + name + "."};
    // The position in the list of entries is also the index for reading. The name has to match
    // exactly, and the first match counts.
    return zip->read(static_cast<std::size_t>(found - entries.begin()), kMostFileBytes);
}
