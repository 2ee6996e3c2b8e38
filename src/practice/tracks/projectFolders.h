#pragma once

#include "practice/tracks/RecorderParams.h"
#include "practice/tracks/trackFiles.h"

// The recorder plays and records in the working folder. A saved project is a copy of that, under
// its name. Whatever replaces a folder or a track is completed in a hidden sibling first.

/// Where the saved projects lie.
std::filesystem::path recorderPath();
std::filesystem::path workingProjectPath();
/// Refuses what can't be a name.
Result<std::filesystem::path> projectPath(const std::string& name);
bool isSavedProject(const std::string& name);
/// What a crash has left half done. While nobody writes there.
void removeUnfinishedProjects();

/// Whether the working track files are what copying the saved ones would give.
bool haveSameTracks(const std::filesystem::path& working, const std::filesystem::path& saved);

/// An empty folder beside another, which goes with this unless it has taken the other's place.
class NextFolder {
public:
    explicit NextFolder(std::filesystem::path target);
    ~NextFolder();
    NextFolder(const NextFolder&) = delete;
    NextFolder& operator=(const NextFolder&) = delete;

    const std::filesystem::path& path() const { return m_path; }
    /// Without files that may not be read: their sound counts as missing.
    Result<void> copyTracks(const std::filesystem::path& from, const TrackProgress& progress);
    Result<void> write(const RecorderParams& params);
    Result<void> replaceTarget();
    /// Moves the two files of a track into the target.
    Result<void> replaceTrack(int track);

private:
    const std::filesystem::path m_target;
    const std::filesystem::path m_path;
    Result<void> m_made;
};
