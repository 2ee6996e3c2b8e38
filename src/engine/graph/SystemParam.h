#pragma once

#include <cstdint>

/// What the sound comes from and goes to. The numbers appear in the log.
enum class RouteClass : uint32_t {
    BuiltIn = 0,                   // the machine's own speaker and microphone
    HeadphonesAndBuiltIn = 1,      // headphones, and the machine's own microphone
    Usb = 2,                       // an audio interface, or another program
    HeadphonesWithMicrophone = 3,  // both on one jack
    Headset = 4,
    Headphone = 5,
    Speaker = 6,
    Receiver = 7,
    Other = 8,
};

/// The format of the sound and what goes with it. The main model owns it and pushes it down the
/// tree of processors; every node keeps a copy.
struct SystemParam {
    int32_t sampleRate = 11025;  // no rate of ours: nothing was pushed yet
    int32_t bufferFrames = 256;
    int32_t channels = 1;
    bool allowMixWithOthers = false;
    float tempo = 60.0f;  // beats per minute
    int32_t beatsPerBar = 4;
    RouteClass routeType = RouteClass::BuiltIn;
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
