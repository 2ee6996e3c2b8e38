#include "practice/tracks/RecorderFileReader.h"

#include <algorithm>
#include <climits>

RecorderFileReader::RecorderFileReader(const std::filesystem::path& folder,
                                       const RecorderChannels& mixer, int rateHz)
    : m_rateHz(rateHz) {
    for (int track = 0; track < kTracks; ++track) {
        const int64_t frames = framesOfTrack(folder, track);
        if (frames == 0 || !isAudible(mixer, track)) continue;
        m_length = static_cast<int>(std::clamp<int64_t>(frames, m_length, INT_MAX));
        for (int c = 0; c < kTrackChannels; ++c) {
            m_sources.emplace_back(filePathOfTrack(folder, track, c), frames, c,
                                   mixer[track].gain(c));
        }
    }
}

void RecorderFileReader::setPosition(int frame) { m_position = std::clamp(frame, 0, m_length); }

int RecorderFileReader::getSamples(float** channels, int frames) {
    frames = std::clamp(frames, 0, m_length - m_position);
    m_block.resize(frames);
    for (int c = 0; c < kTrackChannels; ++c) std::fill_n(channels[c], frames, 0.0f);
    for (auto& [file, trackFrames, channel, gain] : m_sources) {
        file.read(byteOfFrame(m_position), m_block);
        fadeTrackEnd(m_block, trackFrames - m_position);
        for (int i = 0; i < frames; ++i) channels[channel][i] += gain * m_block[i];
    }
    m_position += frames;
    return frames;
}

Result<void> RecorderFileReader::result() const {
    for (const Source& source : m_sources) {
        if (auto read = source.file.result(); !read) return read;
    }
    return {};
}
