#pragma once

#include "practice/tracks/RecorderProject.h"

/// Slow work on a project. It is made on the main thread while the transport stands, and nobody
/// touches the project until it has ended. After a failure all projects are as they were.
struct ProjectJob {
    /// Any thread. It waits for the last take first.
    std::function<Result<void>(const TrackProgress&)> work;
    /// Main thread, after a success.
    std::function<void()> finish = [] {};
};

ProjectJob newProjectJob(RecorderProject& project);
/// Replaces a project of that name, which becomes this one's.
ProjectJob saveProjectJob(RecorderProject& project, const std::string& name);
ProjectJob openProjectJob(RecorderProject& project, const std::string& name);
/// After a start, if tracksSavedWhole() names any.
ProjectJob restoreTracksJob(RecorderProject& project);

ProjectJob clearTrackJob(RecorderProject& project, int track);
/// Empties all tracks. Their names and the mixer stay.
ProjectJob resetRecorderJob(RecorderProject& project);

/// An audio file that is to become a track.
struct TrackSource {
    std::filesystem::path file;
    float gain = 1.0f;
    std::optional<std::string> title = {};
};
/// `source` is called as a part of the work.
ProjectJob importTrackJob(RecorderProject& project, int track,
                          std::function<Result<TrackSource>()> source);

/// Hands the mix, or one track as it was recorded, to whoever writes it somewhere.
using MixWriter = std::function<Result<void>(IAudioReadableStream&, const TrackProgress&)>;
ProjectJob mixDownJob(RecorderProject& project, std::optional<int> track, MixWriter write);
/// The mix as .wav or .m4a.
ProjectJob exportMixJob(RecorderProject& project, const std::filesystem::path& file, float gain);
