#pragma once

enum class SamplerStatus {
    NoBuffers,  // the tree has no rate yet
    Empty,
    Stopped,
    Armed,
    Recording,
    Playing,
    Overdubbing,
    FinishingRecording,  // the last three packets
    StoppingPlayback,    // the final fade is due
    StoppingOverdub,
    Finishing,  // the disk thread ends the run
    Opening,    // the disk thread fills the ring, for a moment after Play
};

constexpr const char* nameOf(SamplerStatus status) {
    constexpr const char* kNames[] = {
        "NoBuffers",        "Empty",           "Stopped",     "Armed",
        "Recording",        "Playing",         "Overdubbing", "FinishingRecording",
        "StoppingPlayback", "StoppingOverdub", "Finishing",   "Opening"};
    return kNames[static_cast<int>(status)];
}

// The numbers are those of the settings.
enum class SamplerStartMode { Auto = 1, Manual = 2, CountIn = 3 };
enum class SamplerLengthMode { Auto = 1, Manual = 2 };
