#pragma once

#include "core/files/files.h"
#include "practice/tracks/RecorderParams.h"
#include "practice/tracks/trackFiles.h"

// The recorder plays and records in the working folder. A saved project is a copy of that, under
// its name.

/// Where the saved projects lie.
std::filesystem::path recorderPath();
std::filesystem::path workingProjectPath();
/// Refuses what can't be a name.
Result<std::filesystem::path> projectPath(const std::string& name);
bool isSavedProject(const std::string& name);

/// Whether the working track files are what copying the saved ones would give.
bool haveSameTracks(const std::filesystem::path& working, const std::filesystem::path& saved);

/// A project, or one track of it, on its way to its folder.
class NextFolder {
public:
    explicit NextFolder(std::filesystem::path target);

    const std::filesystem::path& path() const { return m_draft.path(); }
    /// Without files that may not be read: their sound counts as missing.
    Result<void> copyTracks(const std::filesystem::path& from, const TrackProgress& progress);
    Result<void> write(const RecorderParams& params);
    Result<void> replaceTarget() { return m_draft.finish(); }
    /// Moves the two files of a track into the target.
    Result<void> replaceTrack(int track);

private:
    const std::filesystem::path m_target;
    const Draft m_draft;
    Result<void> m_made;
};
