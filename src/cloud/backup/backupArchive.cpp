/*
 * Packs banks, amps and pedals into a ZIP archive, unpacks such an archive into a hidden folder,
 * and exchanges its content with the present sounds by renaming. How far an exchange has come is
 * recorded only by which folders exist: ".restoring" holds what waits, ".leaving" what is being
 * replaced, and "Sounds.before" what the last exchange replaced. `unpack` or `takeReplaced` fills
 * the first, then `replace` does the exchange. `settle` undoes one that was cut short, and
 * `discard` runs it before deleting anything. Packing and unpacking check names with the same
 * function, so that an archive written here isn't refused for a name.
 */
#include "cloud/backup/backupArchive.h"

#include <unistd.h>

#include <QFile>
#include <algorithm>
#include <array>
#include <optional>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "core/formats/zip.h"

namespace fs = std::filesystem;

namespace {

// This folder's name isn't in the archive: `sourcesIn` leaves it out, and `placeOf` puts it back.
const std::string kBanks = "Preset";
const std::array<std::string, 2> kPackFolders = {"GlobalPresets", "FactoryDefaultDistortions"};

Failure cancelled() { return {"It was cancelled."}; }

Failure cantRead(const fs::path& name, const std::string& reason) {
    return {std::string("\"").append(name.string()) + "\" can't be read: " + reason};
}

Failure cantUnpack(const std::string& reason) {
    return {"The archive can't be unpacked here: " + reason};
}

/// A bank's name may be as long as any name; its extension comes on top.
bool isSafeComponent(std::string_view name) {
    constexpr std::string_view kBank = ".bank";
    return safeName(name) ||
           (name.ends_with(kBank) && safeName(name.substr(0, name.size() - kBank.size())));
}

// Checks one component and then the rest: "Rock.bank/Preset.3.VoxariPreset" is split into
// "Rock.bank" and the file name. A slash at the very end is allowed, since entries for folders
// have one.
bool isSafePath(std::string_view name) {
    const std::size_t slash = name.find('/');
    if (!isSafeComponent(name.substr(0, slash))) return false;
    return slash == name.npos || slash + 1 == name.size() || isSafePath(name.substr(slash + 1));
}

// Packing

struct Source {
    fs::path file;
    std::string entry;
};

Result<void> collect(const fs::path& folder, const std::string& prefix, std::vector<Source>& all) {
    std::error_code error;
    for (fs::directory_iterator one(folder, error), end; !error && one != end;
         one.increment(error)) {
        const std::string name = one->path().filename();
        if (isDraft(name)) continue;
        // Doesn't follow links, so a link is neither a file nor a folder here and is left out.
        // That also keeps the recursion from running in a circle.
        const fs::file_type type = one->symlink_status(error).type();
        if (error) break;
        if (type == fs::file_type::regular) all.push_back({one->path(), prefix + name});
        if (type != fs::file_type::directory) continue;
        if (auto below = collect(one->path(), prefix + name + '/', all); !below) return below;
    }
    // A folder that can't be opened or read further ends the loop just as its last entry does.
    // Without this check half a folder would pass for a whole one.
    if (error) return cantRead(folder.filename(), error.message());
    return {};
}

Result<std::vector<Source>> sourcesIn(const fs::path& documents) {
    std::vector<Source> all;
    for (const std::string& name : {kBanks, kPackFolders[0], kPackFolders[1]}) {
        std::error_code error;
        // Only a folder that is certainly missing is passed over. If even that can't be found out,
        // `collect` runs into the error and reports it.
        if (!fs::exists(documents / name, error) && !error) continue;
        const auto found = collect(documents / name, name == kBanks ? "" : name + '/', all);
        if (!found) return Failure{found.error()};
    }
    // The same limit that `unpackAll` gives to the reader.
    if (all.size() > kMostBackupEntries) return Failure{"There are more than 20,000 files."};
    return all;
}

// Unpacking

/// What stands before the banks: "Backup/" in an archive that was zipped again with its folder.
/// None if no bank has a preset.
std::optional<std::string> folderAround(const std::vector<ZipEntry>& entries) {
    std::optional<std::string> shortest;
    for (const ZipEntry& entry : entries) {
        const fs::path preset = entry.name, bank = preset.parent_path();
        if (preset.extension() != ".VoxariPreset" || bank.extension() != ".bank" ||
            !preset.filename().string().starts_with("Preset.")) {
            continue;
        }
        // For "Backup/Rock.bank/Preset.3.VoxariPreset" this is "Backup/", and for a bank at the
        // top of the archive it is empty. The shortest one counts, so a bank that lies deeper
        // can't hide those above it.
        const std::string around = (bank.parent_path() / "").string();
        if (!shortest || around.size() < shortest->size()) shortest = around;
    }
    return shortest;
}

/// Relative to the documents; empty for an entry that is skipped.
fs::path placeOf(const ZipEntry& entry, const std::string& around) {
    if (entry.isFolder() || !entry.name.starts_with(around)) return {};
    const std::string name = entry.name.substr(around.size());
    const auto holdsIt = [&](const std::string& one) {
        // The second slash demands a file inside an amp or pedal: "GlobalPresets/Lead/a" fits,
        // "GlobalPresets/a" doesn't.
        return name.starts_with(one + '/') && name.find('/', one.size() + 1) != name.npos;
    };
    if (std::ranges::any_of(kPackFolders, holdsIt)) return name;
    return name.ends_with(".VoxariPreset") ? fs::path(kBanks) / name : fs::path();
}

/// Without a target it only checks. The file is flushed to the disk, since it will replace another.
Result<void> unpackEntry(ZipReader& zip, std::size_t index, const fs::path& target,
                         const std::function<bool()>& goesOn) {
    QFile file(target);
    const auto cantWrite = [] { return cantUnpack(systemFailure().reason); };
    if (!target.empty()) {
        std::error_code error;
        fs::create_directories(target.parent_path(), error);
        if (error) return cantUnpack(error.message());
        // Without a buffer, a write that fails is noticed in the callback below, and no bytes are
        // still waiting in the program when fsync is called.
        if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) return cantWrite();
    }
    const auto streamed = zip.stream(index, [&](std::string_view bytes) -> Result<void> {
        // Asked for each piece, so that cancelling doesn't have to wait for the end of a large
        // file.
        if (!goesOn()) return cancelled();
        const qint64 size = std::ssize(bytes);
        if (file.isOpen() && file.write(bytes.data(), size) != size) return cantWrite();
        return {};
    });
    if (streamed && file.isOpen() && fsync(file.handle()) != 0) return cantWrite();
    return streamed;
}

Result<void> unpackAll(const fs::path& archive, const fs::path& folder, const GoesOn& goesOn) {
    auto zip = ZipReader::open(archive, {kMostBackupEntries, kMostBackupBytes});
    if (!zip) return Failure{zip.error()};
    const std::vector<ZipEntry>& entries = zip->entries();
    // All names are checked before the first file is written, since the target paths are built
    // from them.
    for (const ZipEntry& entry : entries) {
        if (entry.isLink) return Failure{"The archive is damaged: it holds a link."};
        if (!isSafePath(entry.name)) {
            return Failure{"The archive is damaged: it holds a name that isn't allowed."};
        }
    }
    const auto around = folderAround(entries);
    if (!around)
        return Failure{"There is no preset in the archive, so your banks stay as they are."};
    std::error_code error;
    for (std::size_t index = 0; index < entries.size(); ++index) {
        // Counts entries and not bytes: at entry 50 of 200 it tells 0.25, and stays there until
        // that entry is done.
        const auto isWanted = [&] { return goesOn(float(index) / float(entries.size())); };
        if (!isWanted()) return cancelled();
        const fs::path place = placeOf(entries[index], *around);
        // An empty place has to stay empty. Joined to the folder it would name the folder itself,
        // and an entry that is only to be checked would be opened for writing.
        const fs::path target = place.empty() ? place : folder / place;
        if (auto done = unpackEntry(*zip, index, target, isWanted); !done) return done;
    }
    return {};
}

// Replacing

/// What is replaced as one: each amp, each pedal, and all banks together.
std::vector<fs::path> soundsIn(const fs::path& folder) {
    // The paths are relative, so `replace` and `settle` can put the same ones below the documents,
    // the waiting folder and the leaving one.
    std::vector<fs::path> all;
    for (const std::string& kind : kPackFolders) {
        for (const std::string& pack : namesIn(folder / kind)) all.push_back(fs::path(kind) / pack);
    }
    std::error_code ignored;
    if (fs::exists(folder / kBanks, ignored)) all.emplace_back(kBanks);
    return all;
}

/// In the place of what came instead, also on a disk that refuses to rename.
Result<void> bringBack(const fs::path& from, const fs::path& to) {
    std::error_code ignored;
    fs::remove_all(to, ignored);
    if (renameIfFree(from, to)) return {};
    auto copied = copyFolder(from, to, linkFile);
    // The source goes only after a complete copy. Until then it may be the only one, and the next
    // `settle` can try again.
    if (copied) fs::remove_all(from, ignored);
    return copied;
}

}  // namespace

Result<void> writeBackup(const fs::path& documents, const fs::path& archive, const GoesOn& goesOn) {
    std::error_code ignored;
    fs::remove(archive, ignored);
    const auto sources = sourcesIn(documents);
    if (!sources) return Failure{sources.error()};
    ZipWriter zip(archive);
    std::uintmax_t bytesLeft = kMostBackupBytes;
    float packed = 0.0f;
    for (const auto& [file, entry] : *sources) {
        // Told before each file: with four files 0, 0.25, 0.5 and 0.75. Without files the loop
        // doesn't run, so nothing is divided by zero.
        if (!goesOn(packed++ / float(sources->size()))) return cancelled();
        if (!isSafePath(entry)) return Failure{"\"" + entry + "\" needs another name."};
        // Compared before reading, so that the player hears of the limit and not of a file that
        // can't be read. If the size can't be found out, `readWhole` has to tell why; it also gets
        // the limit, as the file may have grown since.
        if (const auto size = fs::file_size(file, ignored); !ignored && size > bytesLeft) {
            return Failure{"There are more than 512 MB."};
        }
        const auto content = readWhole(file, bytesLeft);
        if (!content) return cantRead(entry, content.error());
        bytesLeft -= content->size();
        if (!zip.add(entry, *content)) break;
    }
    if (const auto written = zip.finish(); !written) {
        return Failure{"The archive can't be written here: " + written.error()};
    }
    return {};
}

Result<void> UnpackedBackup::unpack(const fs::path& archive, const GoesOn& goesOn) const {
    auto done = discard();
    if (done) done = unpackAll(archive, folder(), goesOn);
    if (!done) (void)discard();
    return done;
}

Result<void> UnpackedBackup::takeReplaced() const {
    // Comes before the copying, because `settle` in it may first have to put "Sounds.before" back
    // in its place.
    auto done = discard();
    if (done) done = copyFolder(replaced(), folder(), linkFile);
    if (!done) (void)discard();
    return done;
}

/// Until the last renaming, `settle` brings back all that has left.
Result<void> UnpackedBackup::replace() const {
    // Each sound takes two steps: the present one goes to ".leaving", then the new one takes its
    // place. Two more follow for all together, so an archive with nothing but banks makes four.
    // The very last turns ".leaving" into "Sounds.before" and so completes the exchange; as long
    // as ".leaving" exists, `settle` goes back.
    std::vector<std::pair<fs::path, fs::path>> renames;
    for (const fs::path& one : soundsIn(folder())) {
        const fs::path present = m_documents / one, left = leaving() / one;
        std::error_code ignored;  // the renaming tells the reason
        // Renaming makes no folders, and the player may not have one for amps or pedals yet.
        fs::create_directories(present.parent_path(), ignored);
        fs::create_directories(left.parent_path(), ignored);
        renames.insert(renames.end(), {{present, left}, {folder() / one, present}});
    }
    renames.insert(renames.end(), {{replaced(), dropped()}, {leaving(), replaced()}});
    auto done = renameAll(renames);
    if (!done) (void)settle();
    return done;
}

Result<void> UnpackedBackup::settle() const {
    std::error_code ignored;
    // This folder is moved last, because its presence starts the step. If the program is killed in
    // between, the next call finds it and finishes.
    if (const fs::path banks = m_documents / "Preset.before"; fs::exists(banks, ignored)) {
        // Earlier versions kept them beside the amps and pedals.
        (void)renameIfFree(m_documents / "Packs.before", replaced());
        fs::create_directory(replaced(), ignored);
        (void)renameIfFree(banks, replaced() / kBanks);
    }
    // Either no exchange has begun, or its last renaming is done. In both cases there is nothing
    // to undo.
    if (!fs::exists(leaving(), ignored)) return {};
    auto done = renameAll({{dropped(), replaced()}});
    for (const fs::path& one : soundsIn(leaving())) {
        // A failure doesn't end the loop: the other sounds are still brought back, and the last
        // failure is returned.
        if (auto back = bringBack(leaving() / one, m_documents / one); !back) done = back;
    }
    // Kept after a failure, as it holds what couldn't be brought back and is the sign for the next
    // call to try again.
    if (done) fs::remove_all(leaving(), ignored);
    return done;
}

fs::path UnpackedBackup::banks() const { return folder() / kBanks; }

bool UnpackedBackup::exists() const {
    std::error_code ignored;
    return fs::exists(folder(), ignored);
}

Result<void> UnpackedBackup::discard() const {
    auto settled = settle();
    std::error_code ignored;
    // Only after settling: "dropped" lies in this folder, and during an unfinished exchange it may
    // hold the only copy of the sounds kept before.
    if (settled) fs::remove_all(folder(), ignored);
    return settled;
}
