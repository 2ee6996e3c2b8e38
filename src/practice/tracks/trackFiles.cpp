/*
 * Handles tracks as pairs of sample files: it measures, creates, copies, completes, empties and
 * flushes them, and fills them from an audio stream. The functions share no state; they meet in
 * the file names from filePathOfTrack() and in the rule that a length in frames is the file size
 * divided by the size of a float. fadeTrackEnd() stands apart, as it works on samples in memory
 * during playback and leaves the files as they are.
 */
#include "practice/tracks/trackFiles.h"

#include <algorithm>
#include <fstream>
#include <vector>

#include "core/files/files.h"
#include "practice/disk/SampleFile.h"

namespace fs = std::filesystem;

fs::path filePathOfTrack(const fs::path& folder, int track, int channel) {
    // Projects on the disk carry these names, so a changed pattern would no longer find their
    // tracks.
    return folder / ("recorder_" + std::to_string(track) + '-' + std::to_string(channel) + ".tmp");
}

int64_t framesOfTrack(const fs::path& folder, int track) {
    std::uintmax_t longest = 0;
    for (int channel = 0; channel < kTrackChannels; ++channel) {
        std::error_code error;
        const auto bytes = file_size(filePathOfTrack(folder, track, channel), error);
        // A missing file counts as empty. The division below drops an incomplete last sample: 10
        // bytes are 2 frames.
        if (!error) longest = std::max(longest, bytes);
    }
    return static_cast<int64_t>(longest / sizeof(float));
}

int64_t framesOfProject(const fs::path& folder) {
    int64_t longest = 0;
    for (int track = 0; track < kTracks; ++track) {
        longest = std::max(longest, framesOfTrack(folder, track));
    }
    return longest;
}

void createTrackFiles(const fs::path& folder) {
    std::error_code error;  // whoever records there will find out
    create_directories(folder, error);
    for (int index = 0; index < kTracks * kTrackChannels; ++index) {
        const auto file = filePathOfTrack(folder, index / kTrackChannels, index % kTrackChannels);
        // Opened for appending, which creates the file but wouldn't cut one that has appeared
        // since the test.
        if (!exists(file, error)) std::ofstream(file, std::ios::app);
    }
}

Result<void> copyTrackFile(const fs::path& from, const fs::path& to) {
    if (auto done = copyFile(from, to); !done) return done;
    std::error_code error;
    // A failure to set the time is ignored: the sound has been copied, and that is what the result
    // tells.
    last_write_time(to, last_write_time(from, error), error);
    return {};
}

void completeSides(const fs::path& folder, int track, int64_t end) {
    // Neither side can be filled beyond the longer one.
    end = std::min(end, framesOfTrack(folder, track));
    std::vector<float> block(1 << 16);
    for (int channel = 0; channel < kTrackChannels; ++channel) {
        const auto file = filePathOfTrack(folder, track, channel);
        SampleFile side(file, SampleFile::Mode::Update);
        SampleFile other(filePathOfTrack(folder, track, 1 - channel), SampleFile::Mode::Read);
        std::error_code error;
        // Filling starts where this side's file ends. With 1000 frames on the left, 600 on the
        // right and an `end` of 900, the right side gets frames 600 to 899 from the left, and the
        // left side needs nothing.
        int64_t at = static_cast<int64_t>(file_size(file, error) / sizeof(float));
        while (!error && side.result() && at < end) {
            const auto lost = std::span(block).first(std::min(end - at, std::ssize(block)));
            other.read(byteOfFrame(at), lost);
            side.write(byteOfFrame(at), lost);
            at += std::ssize(lost);
        }
    }
}

Result<void> clearTrackFiles(const fs::path& folder, int track) {
    for (int channel = 0; channel < kTrackChannels; ++channel) {
        // Opening with Mode::Create does the emptying; nothing is written.
        const SampleFile file(filePathOfTrack(folder, track, channel), SampleFile::Mode::Create);
        if (!file.result()) return file.result();
    }
    return {};
}

void flushTrackFiles(const fs::path& folder) {
    for (int index = 0; index < kTracks * kTrackChannels; ++index) {
        const auto file = filePathOfTrack(folder, index / kTrackChannels, index % kTrackChannels);
        SampleFile(file, SampleFile::Mode::Read).flush();
    }
}

void fadeTrackEnd(std::span<float> sound, int64_t left, int stride) noexcept {
    constexpr int kRampFrames = 256;
    // The ramp spans more of the track at double speed, so that it still lasts 256 samples of
    // output.
    const int64_t ramp = int64_t{kRampFrames} * stride;
    // With 300 frames left and stride 1, the loop starts at sample 44 with a factor of 256/256.
    // Sample 172 gets 128/256, and from sample 300 on all are 0.
    for (int64_t i = std::max<int64_t>(0, (left - ramp) / stride); i < std::ssize(sound); ++i) {
        const int64_t rest = std::clamp<int64_t>(left - i * stride, 0, ramp);
        sound[i] *= static_cast<float>(rest) / static_cast<float>(ramp);
    }
}

Result<void> RecorderFileWritter::WriteStream(IAudioReadableStream& stream, const fs::path& folder,
                                              int track) const {
    constexpr int kBlockFrames = 8192;
    SampleFile files[] = {{filePathOfTrack(folder, track, 0), SampleFile::Mode::Create},
                          {filePathOfTrack(folder, track, 1), SampleFile::Mode::Create}};
    std::vector<float> block(kTrackChannels * kBlockFrames);
    float* channels[] = {block.data(), block.data() + kBlockFrames};
    // For a mono stream the right file is written from the left channel's samples.
    const float* const right = channels[stream.getChannelCount() > 1];
    const float gain = outputVolumeMultiplier == 0.0f ? 1.0f : outputVolumeMultiplier;
    for (int64_t written = 0; files[0].result() && files[1].result();) {
        const int count = stream.getSamples(channels, kBlockFrames);
        if (count <= 0) break;
        // Scales the whole block, even after a short read; just the first `count` samples of each
        // side are written.
        for (float& sample : block) sample *= gain;
        files[0].write(byteOfFrame(written), std::span<const float>(channels[0], count));
        files[1].write(byteOfFrame(written), std::span(right, count));
        written += count;
        // Limited to 1 in case the stream yields more than getLength() promised.
        if (progress) progress(std::min(1.0f, float(written) / float(stream.getLength())));
    }
    for (SampleFile& file : files) file.flush();
    return files[0].result() ? files[1].result() : files[0].result();
}
