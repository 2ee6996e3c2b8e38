#pragma once

#include <cstdint>

/// The format of the sound and what goes with it. The main model owns it and pushes it down the
/// tree of processors; every node keeps a copy.
struct SystemParam {
    int32_t sampleRate = 11025;  // no rate of ours: nothing was pushed yet
    int32_t bufferFrames = 256;
    int32_t channels = 1;
    bool allowMixWithOthers = false;
    float tempo = 60.0f;  // beats per minute
    int32_t beatsPerBar = 4;
    /// 0 built-in speaker and microphone, 1 headphones and built-in microphone, 2 USB or another
    /// program, 3 headphones with microphone, 4 headset, 5 headphone, 6 speaker, 7 receiver, 8
    /// other
    uint32_t routeType = 0;
    bool audiobusConnected = false;  // another program plays through us

    bool operator==(const SystemParam&) const = default;
};

/// What changed with a push; several may be set at once.
enum FormatChange : uint32_t {
    kRateChanged = 1,
    kFramesChanged = 2,
    kChannelsChanged = 4,
    kTempoChanged = 8,  // tempo and beats per bar
    kRouteChanged = 16,
    kAllChanged = 0xFFFFFFFF,
};
