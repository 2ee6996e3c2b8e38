/*
 * Finds sound that a project has lost, by comparing the lengths noted in its params with what its
 * track files hold, and brings it back from the saved project. noteLengths() keeps a noted length
 * at the most that was seen, and tracksLackingSound() lists the tracks that fall short of it.
 * tracksSavedWhole() narrows them to those for which the saved project has more. keepSavedTake()
 * uses that list before a recording, and restoreTracks() uses it to copy files back.
 */
#include "practice/tracks/lostSound.h"

#include <algorithm>
#include <fstream>

#include "core/files/files.h"
#include "practice/disk/SampleFile.h"
#include "practice/tracks/projectFolders.h"

namespace fs = std::filesystem;

namespace {

/// -1 without a file.
int64_t framesIn(const fs::path& file) {
    std::error_code error;
    const auto bytes = file_size(file, error);
    // A file holds one channel as plain floats, so 176400 bytes are 44100 frames.
    return error ? -1 : static_cast<int64_t>(bytes / sizeof(float));
}

/// -1 if the file can't be read.
int64_t framesOfSide(const fs::path& project, int track, int channel) {
    const auto file = filePathOfTrack(project, track, channel);
    // Opened as well as measured, because a file's size can be known even if its content can't be
    // read.
    return SampleFile(file, SampleFile::Mode::Read).result() ? framesIn(file) : -1;
}

/// What is there on both sides.
int64_t wholeFrames(const fs::path& project, int track) {
    // Sides of 1000 and 600 frames give 600; a side that is missing gives -1 and so 0 in the end.
    const auto shorter = std::min(framesOfSide(project, track, 0), framesOfSide(project, track, 1));
    return std::max<int64_t>(0, shorter);
}

/// Of a track in an older project, which doesn't say.
int64_t likelyLength(const fs::path& project, const std::string& name, int track) {
    const int64_t longer = framesOfTrack(project, track);  // the sides were equally long
    if (longer > 0) return longer;
    const bool hasFile =
        framesOfSide(project, track, 0) >= 0 || framesOfSide(project, track, 1) >= 0;
    // A length of 1 is more than the 0 frames that are there, which is enough to make the track
    // count as lacking.
    if (!hasFile) return 1;
    // Earlier versions put empty files in the place of lost ones.
    const auto saved = projectPath(name);
    // Only the working project can be checked against a saved one. Elsewhere an empty file is
    // taken as an empty track.
    return saved && project == workingProjectPath() ? framesOfTrack(*saved, track) : 0;
}

/// "Lead", or 3 tracks.
std::string named(const std::vector<int>& tracks, const RecorderParams& params) {
    if (tracks.size() != 1) return std::to_string(tracks.size()) + " tracks";
    return '"' + params.titles[tracks[0]] + '"';
}

/// It was lost when it was saved.
bool isKnownLoss(const RecorderParams& params, int track) {
    // A new take changes the length, so the two no longer match and later losses are told again.
    return params.knownLosses[track] > 0 && params.knownLosses[track] == params.lengths[track];
}

std::string missingSound(const fs::path& project, const RecorderParams& params) {
    std::vector<int> tracks = tracksLackingSound(project, params);
    // The player has heard of these, so the message leaves them out, though tracksLackingSound()
    // still lists them.
    std::erase_if(tracks, [&](int track) { return isKnownLoss(params, track); });
    return tracks.empty() ? "" : "Sound is missing from " + named(tracks, params) + ".";
}

std::string joined(const std::string& one, const std::string& other) {
    return one + (one.empty() || other.empty() ? "" : " ") + other;
}

/// The sides of which the first has more, or may have: whether it can be read now or not.
std::vector<int> longerSides(const fs::path& project, const fs::path& other, int track) {
    std::vector<int> sides;
    for (int c = 0; c < kTrackChannels; ++c) {
        const auto file = filePathOfTrack(project, track, c);
        // A missing file counts as 0 frames, so an empty one on the first side isn't longer than
        // it.
        const int64_t there = std::max<int64_t>(0, framesOfSide(other, track, c));
        if (isForbidden(file) || framesIn(file) > there) sides.push_back(c);
    }
    return sides;
}

/// Whether nothing is left of a track but what the saved one has, too. What can't be read may be
/// newer.
bool isRestOfSaved(const fs::path& saved, const fs::path& folder, int track) {
    for (int c = 0; c < kTrackChannels; ++c) {
        const auto file = filePathOfTrack(folder, track, c);
        std::ifstream rest(file, std::ios::binary);
        std::ifstream whole(filePathOfTrack(saved, track, c), std::ios::binary);
        // What is left must be the beginning of the saved file, byte for byte. 600 of 1000 saved
        // frames pass if they are equal, and so does a file that is empty or gone; one differing
        // byte means newer sound.
        for (char left = 0, kept = 0; rest.get(left);) {
            if (!whole.get(kept) || left != kept) return false;
        }
        // A file that can't be opened ends the loop at once and would otherwise look empty.
        if (isForbidden(file) || rest.bad()) return false;
    }
    return true;
}

/// False if something newer is left of it.
Result<bool> restoreTrack(const fs::path& saved, const fs::path& folder, int track) {
    // Both sides are checked before either is copied, so newer sound on one side keeps the whole
    // track as it is.
    if (!isRestOfSaved(saved, folder, track)) return false;
    for (const int c : longerSides(saved, folder, track)) {
        const auto copied =
            copyTrackFile(filePathOfTrack(saved, track, c), filePathOfTrack(folder, track, c));
        if (!copied) return Failure{copied.error()};
    }
    return true;
}

}  // namespace

StoredProject readProject(const fs::path& project, const RecorderParams& before) {
    const auto stored = RecorderParams::read(project, before);
    if (!stored && framesOfProject(project) == 0) return {{}, false, ""};  // it is new
    RecorderParams params = stored ? *stored : RecorderParams();
    // Marks the lengths as unknown, so that noteLengths() estimates them as for an older project.
    if (!stored) params.lengths.fill(kUnknownLength);
    noteLengths(project, params);
    const char* const lost = "The tracks' names and levels are lost, and the speed may be wrong.";
    return {params, bool(stored), joined(missingSound(project, params), stored ? "" : lost)};
}

void noteLengths(const fs::path& project, RecorderParams& params) {
    for (int track = 0; track < kTracks; ++track) {
        int64_t& length = params.lengths[track];
        if (length == kUnknownLength) length = likelyLength(project, params.name, track);
        // Never lowers a length: with 1000 noted and 600 in the files it stays 1000, and that gap
        // is how the loss is noticed.
        length = std::max(length, wholeFrames(project, track));
    }
}

std::vector<int> tracksLackingSound(const fs::path& project, const RecorderParams& params) {
    std::vector<int> tracks;
    for (int track = 0; track < kTracks; ++track) {
        const bool isWhole = wholeFrames(project, track) >= params.lengths[track];
        // A track with a lost take is listed even if the new take in its place is whole.
        if (!isWhole || params.lostTakes[track] > 0) tracks.push_back(track);
    }
    return tracks;
}

std::vector<int> tracksSavedWhole(const RecorderParams& working) {
    const fs::path folder = workingProjectPath();
    const auto saved = projectPath(working.name);
    if (!saved) return {};
    std::vector<int> tracks = tracksLackingSound(folder, working);
    std::erase_if(tracks, [&](int track) {
        // Here the saved file needn't be longer, since the new take may have outgrown the one that
        // was lost.
        const bool hasLostTake = working.lostTakes[track] > 0 && framesOfTrack(*saved, track) > 0;
        return !hasLostTake && longerSides(*saved, folder, track).empty();
    });
    return tracks;
}

void keepSavedTake(RecorderParams& working, int track) {
    // Only the first loss is kept: a second take over the same track must not replace the length
    // of the saved one. A length of 1000 moves to lostTakes and leaves 0, for the new take to
    // raise.
    if (working.lostTakes[track] == 0 && std::ranges::count(tracksSavedWhole(working), track) > 0)
        working.lostTakes[track] = std::exchange(working.lengths[track], 0);
}

std::string restoreTracks(RecorderParams& working) {
    const fs::path folder = workingProjectPath();
    std::vector<int> restored;
    std::string obstacle;
    for (const int track : tracksSavedWhole(working)) {
        if (isKnownLoss(working, track)) continue;  // there is a project that it was to replace
        // The list is empty unless the name gives a path, so this can be dereferenced.
        const fs::path saved = *projectPath(working.name);
        const auto isBack = restoreTrack(saved, folder, track);
        if (!isBack) obstacle = "It can't be brought back: " + isBack.error() + ".";
        // One track that fails or has newer sound doesn't keep the others from coming back.
        if (!isBack || !*isBack) continue;
        // The saved project's own noted length, which can be more than its files hold, so that a
        // loss there is still noticed here.
        working.lengths[track] = readProject(saved, {}).params.lengths[track];
        working.lostTakes[track] = 0;
        // The saved one may lack some, too.
        if (wholeFrames(folder, track) >= working.lengths[track]) restored.push_back(track);
    }
    // Measured after the copying, so it names only what is still missing.
    const std::string missing = joined(missingSound(folder, working), obstacle);
    if (restored.empty()) return missing;
    return joined(
        "Sound was missing from " + named(restored, working) + ". It is back as it was last saved.",
        missing);
}
