#pragma once

#include <atomic>
#include <span>

#include "practice/tracks/RecorderChannelInfo.h"

/// Left and right, of the same length: at most RecorderMixer::kRampFrames.
using StereoSlice = std::array<std::span<float>, kTrackChannels>;

/// The recorder's gains. Fader and pan are smoothed in decibels; whatever switches is a linear
/// ramp. It belongs to whoever renders, but for takePeak().
class RecorderMixer {
public:
    static constexpr int kRampFrames = 256;

    void setChannels(const RecorderChannels& channels) noexcept;

    /// Begins a slice: the smoothing moves on.
    void advance(int frames) noexcept;
    /// In place. The guitar goes through the strip of the track that records; -1: through none.
    void passGuitar(const StereoSlice& guitar, int recordingTrack) noexcept;
    /// The guitar passes unchanged.
    bool isGuitarUntouched() const noexcept { return m_onStrip == 0.0f; }

    /// Whether a track is to be heard while that one records, or -1.
    bool maySound(int track, int recordingTrack) const noexcept;
    /// The track's next slice is at its level from the first frame.
    void skipRamp(int track) noexcept;
    void addTrack(int track, const StereoSlice& sound, bool sounds,
                  const StereoSlice& sum) noexcept;
    /// In place of addTrack, where a track has no sound to give.
    void dropTrack(int track) noexcept;

    /// The highest since the last call, after fader and pan and before mute and solo. Any thread.
    float takePeak(int track, int channel) noexcept {
        return m_strips[track].levels[channel].peak.exchange(0.0f);
    }

private:
    struct Level {
        void meter(std::span<const float> sound) noexcept;

        float targetDb = 0.0f;
        float targetGain = 1.0f;
        float db = 0.0f;
        float gain = 1.0f;
        // Silence is so many decibels away that smoothing towards it would click: a ramp leads
        // there.
        float fade = 0.0f;
        float fadePerFrame = 0.0f;
        float applied = 0.0f;  // at the end of the last slice, with the gate
        std::atomic<float> peak = 0.0f;
    };
    struct Strip {
        std::array<Level, kTrackChannels> levels;
        float gate = 0.0f;
        bool isAudible = true;
    };

    RecorderChannels m_channels;
    std::array<Strip, kTracks> m_strips;
    int m_recordingTrack = -1;
    int m_guitarTrack = 0;  // stays while the guitar leaves its strip
    float m_onStrip = 0.0f;
    float m_guitarGate = 1.0f;
    std::array<float, kTrackChannels> m_guitarGains = {1.0f, 1.0f};
};
