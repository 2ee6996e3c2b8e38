#pragma once

#include <vector>

#include "practice/tracks/RecorderParams.h"

// A project knows how long its tracks are, and so notices files that are missing, empty or cut.

struct StoredProject {
    RecorderParams params;  // new ones if its own can't be read
    bool hasParams;
    std::string missing;  // what the player should know, in one line; "" if it is whole
};
/// Tracks without an entry are as `before`.
StoredProject readProject(const std::filesystem::path& project, const RecorderParams& before);
/// Raises the lengths to what the track files hold by now.
void noteLengths(const std::filesystem::path& project, RecorderParams& params);
/// Those that have less than they had, or a new take in its place.
std::vector<int> tracksLackingSound(const std::filesystem::path& project,
                                    const RecorderParams& params);
/// The tracks of the working project that have lost sound which the saved one still has.
std::vector<int> tracksSavedWhole(const RecorderParams& working);
/// Before other sound comes: what its track has lost stays as it is saved.
void keepSavedTake(RecorderParams& working, int track);
/// Brings them back, but for those of which something newer is left. Gives a line for the player.
std::string restoreTracks(RecorderParams& working);
