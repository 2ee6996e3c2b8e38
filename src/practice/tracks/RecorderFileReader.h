#pragma once

#include <list>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/tracks/trackFiles.h"

/// The mix-down of a project's audible tracks as one stereo stream, as long as the longest of
/// them. It has read-only handles of its own, and mixes while it is read.
class RecorderFileReader : public IAudioReadableStream {
public:
    RecorderFileReader(const std::filesystem::path& folder, const RecorderChannels& mixer,
                       int rateHz);

    int getPosition() override { return m_position; }
    void setPosition(int frame) override;
    int getLength() override { return m_length; }
    int getChannelCount() override { return kTrackChannels; }
    int getSampleRate() override { return m_rateHz; }
    int getSamples(float** channels, int frames) override;

    /// Whether all that was asked for could be read.
    Result<void> result() const;

private:
    struct Source {
        Source(const std::filesystem::path& path, int64_t frames, int channel, float gain)
            : file(path, SampleFile::Mode::Read), frames(frames), channel(channel), gain(gain) {}

        SampleFile file;
        int64_t frames;  // of the track
        int channel;
        float gain;
    };

    std::list<Source> m_sources;
    std::vector<float> m_block;
    int m_rateHz;
    int m_length = 0;
    int m_position = 0;
};
