/*
 * Locates the recorder's project folders, compares their sound, and prepares a project's next
 * state in a draft folder. NextFolder's constructor makes the draft and keeps the outcome in
 * m_made, which copyTracks() and write() return if it was a failure. Once the draft holds its
 * files, replaceTrack() can move a single track from there to the target.
 */
#include "practice/tracks/projectFolders.h"

#include "core/files/excludeFromBackup.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"

namespace fs = std::filesystem;

namespace {

// Built on an empty project path, so that the names can be joined to any project's folder.
std::vector<fs::path> trackFileNames() {
    std::vector<fs::path> names;
    for (int track = 0; track < kTracks; ++track) {
        for (int c = 0; c < kTrackChannels; ++c) names.push_back(filePathOfTrack({}, track, c));
    }
    return names;
}

// A missing file counts as empty, so the two compare as equal.
std::uintmax_t sizeOf(const fs::path& file) {
    std::error_code error;
    const auto bytes = file_size(file, error);
    return error ? 0 : bytes;
}

/// Without those that may not be read.
std::uintmax_t bytesToCopy(const fs::path& file) { return isForbidden(file) ? 0 : sizeOf(file); }

fs::path folderWithoutBackup(const char* name) {
    const fs::path folder = libPath() / name;
    std::error_code error;  // whoever writes there will find out
    create_directories(folder, error);
    excludeFromBackup(folder);
    return folder;
}

}  // namespace

fs::path recorderPath() { return folderWithoutBackup("Recorder"); }

fs::path workingProjectPath() { return folderWithoutBackup("RecorderWorkingProject"); }

Result<fs::path> projectPath(const std::string& name) {
    // The name becomes part of a path that is renamed and deleted elsewhere, so it is checked
    // before it is joined.
    if (safeName(name)) return recorderPath() / name;
    return Failure{std::string("That can't be the name of a project. ") + kNameAdvice};
}

bool isSavedProject(const std::string& name) {
    const auto folder = projectPath(name);
    std::error_code error;
    // Track files with sound are enough, so a project whose params file has gone still counts as
    // saved.
    return folder && (exists(*folder / kParamsFile, error) || framesOfProject(*folder) > 0);
}

// Compares sizes and write times, not content. This relies on copies keeping the time of their
// source; otherwise a fresh copy would count as different.
bool haveSameTracks(const fs::path& working, const fs::path& saved) {
    for (const fs::path& name : trackFileNames()) {
        std::error_code error;
        const auto bytes = sizeOf(working / name);
        // A saved file that may not be read counts as 0 bytes, just as copyTracks() leaves it out
        // of a copy.
        if (bytes != bytesToCopy(saved / name)) return false;
        // Both are empty or missing, so their times don't matter.
        if (bytes == 0) continue;
        if (last_write_time(working / name, error) != last_write_time(saved / name, error))
            return false;
    }
    return true;
}

NextFolder::NextFolder(fs::path target) : m_target(std::move(target)), m_draft(m_target) {
    std::error_code error;
    create_directory(path(), error);
    if (error) m_made = systemFailure(error.value());
}

Result<void> NextFolder::copyTracks(const fs::path& from, const TrackProgress& progress) {
    if (!m_made) return m_made;
    // Files that may not be read count in the total but aren't copied, so progress can end short
    // of 1.
    std::uintmax_t total = 1, copied = 0;
    for (const fs::path& name : trackFileNames()) total += sizeOf(from / name);
    for (const fs::path& name : trackFileNames()) {
        const auto bytes = bytesToCopy(from / name);
        if (bytes == 0) continue;
        if (auto done = copyTrackFile(from / name, path() / name); !done) return done;
        copied += bytes;
        if (progress) progress(static_cast<float>(copied) / static_cast<float>(total));
    }
    // Comes after the loop, for the sides that were skipped there.
    createTrackFiles(path());
    return {};
}

Result<void> NextFolder::write(const RecorderParams& params) {
    return m_made ? writeWhole(path() / kParamsFile, params.format()) : m_made;
}

Result<void> NextFolder::replaceTrack(int track) {
    const auto move = [&](int c) {
        return moveFile(filePathOfTrack(path(), track, c), filePathOfTrack(m_target, track, c));
    };
    const auto left = move(0);
    // The second side moves only if the first did, and the caller gets the first failure.
    return left ? move(1) : left;
}
