#pragma once

#include <filesystem>
#include <functional>
#include <span>

#include "core/Result.h"
#include "media/IAudioReadableStream.h"
#include "practice/tracks/RecorderChannelInfo.h"

// A track is two files in its project's folder, left and right: raw 32-bit floats without a header.

using TrackProgress = std::function<void(float fraction)>;  // may be empty

constexpr int64_t byteOfFrame(int64_t frame) { return frame * int64_t{sizeof(float)}; }

std::filesystem::path filePathOfTrack(const std::filesystem::path& folder, int track, int channel);
/// Of the longer channel; 0 where there is no file.
int64_t framesOfTrack(const std::filesystem::path& folder, int track);
/// Of the longest track.
int64_t framesOfProject(const std::filesystem::path& folder);
/// Makes the folder, and an empty file for every channel that has none.
void createTrackFiles(const std::filesystem::path& folder);
/// With its time, by which a copy is known as one.
Result<void> copyTrackFile(const std::filesystem::path& from, const std::filesystem::path& to);
/// Lets the other side stand in for what one side has lost before the frame `end`.
void completeSides(const std::filesystem::path& folder, int track, int64_t end);
Result<void> clearTrackFiles(const std::filesystem::path& folder, int track);
/// Returns when all that was written to them is on the disk.
void flushTrackFiles(const std::filesystem::path& folder);

/// Lets a track end in a ramp when it is played: a take that was stopped in the middle of a note
/// would click. `left` frames are left of the track when this piece of it begins; `stride` is 2 at
/// double speed.
void fadeTrackEnd(std::span<float> sound, int64_t left, int stride = 1) noexcept;

/// Writes a mono or stereo stream as the two files of a track.
struct RecorderFileWritter {
    float outputVolumeMultiplier = 0.0f;  // 0 and 1 change nothing
    TrackProgress progress = {};

    Result<void> WriteStream(IAudioReadableStream& stream, const std::filesystem::path& folder,
                             int track) const;
};
