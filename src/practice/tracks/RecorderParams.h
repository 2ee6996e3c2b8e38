#pragma once

#include <filesystem>
#include <string>

#include "core/Result.h"
#include "practice/tracks/RecorderChannelInfo.h"

using TrackLengths = std::array<int64_t, kTracks>;

/// All of a project but its sound: the property list "params" in its folder.
struct RecorderParams {
    RecorderParams();

    /// Reads a folder's file over `before`, of which tracks without an entry stay. No track comes
    /// back armed.
    static Result<RecorderParams> read(const std::filesystem::path& folder, RecorderParams before);
    std::string format() const;
    /// With the names of its tracks.
    bool hasSameMixer(const RecorderParams& other) const;

    std::string name;  // empty until it was saved
    int rateHz = 0;    // 0 if unknown
    // Of the click, when it was saved; 0 in older projects.
    float tempo = 0.0f;
    int beatsPerMeasure = 0;
    RecorderChannels channels;
    std::array<std::string, kTracks> titles;
    /// How many frames of sound each track was last known to have; kUnknownLength in older
    /// projects. Files that are shorter have lost some.
    TrackLengths lengths = {};
    /// The same of tracks that had lost some when they were saved: the player knows.
    TrackLengths knownLosses = {};
    /// The same of lost takes that are still saved, where a new one was recorded since. The next
    /// Save must not replace them.
    TrackLengths lostTakes = {};
};

inline constexpr int64_t kUnknownLength = -1;

inline constexpr char kParamsFile[] = "params";

/// "Track1" for track 0.
std::string defaultTrackTitle(int track);
/// A title from anywhere as one line of bounded length.
std::string trackTitleOf(std::string_view text);
