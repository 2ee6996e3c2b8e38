#pragma once

#include <array>
#include <cstdint>

inline constexpr int kTracks = 8;
inline constexpr int kTrackChannels = 2;

/// What the mixer holds for one track. The names are the keys of a project's file.
struct RecorderChannelInfo {
    bool recorderState = false;  // armed
    bool playerState = false;    // audible when the transport last started
    int32_t flagchannel = 0;     // solo + 2 * mute
    int32_t flagState = 0;       // 2 once a recording was started
    float volumechannel = 1.0f;  // linear gain
    float panchannel = 0.0f;     // -1 left to 1 right
    bool Mdown = false;
    bool Sdown = false;
    bool Idown = false;  // silent while another track records

    /// The pan law: a balance control, which only turns the far channel down.
    float gain(int channel) const noexcept;
};

using RecorderChannels = std::array<RecorderChannelInfo, kTracks>;

/// Neither muted nor silenced by the solo of another track.
bool isAudible(const RecorderChannels& channels, int track) noexcept;

// The fader's taper: position 0 is -99.99 dB, position 1 is +10 dB. The meters have the same scale.
float faderPositionOf(float gain) noexcept;
float faderDbAt(float position) noexcept;
