#pragma once

#include <array>

enum class SamplerStatus {
    NoBuffers,  // the tree has no rate yet
    Empty,
    Stopped,
    Armed,
    Recording,
    Playing,
    Overdubbing,
    FinishingRecording,  // up to the bar line, and until the disk has it
    StoppingPlayback,    // the final fade is due
    StoppingOverdub,
    Finishing,  // the disk thread ends the run, or works on the files
    Opening,    // the disk thread fills the ring, for a moment after Play
};

enum class SamplerEvent {
    // The main thread's: buttons, and work on the files of a looper that stands.
    Record,
    Play,
    Overdub,
    Stop,
    WorkOnFiles,
    // The audio thread's.
    Begin,      // of the recording: the count-in is over, or the player has started
    CloseLoop,  // the set bars are recorded, and their first pass begins
    End,        // the last packet of a run
    // The disk thread's.
    PlayRecording,
    OpenToPlay,
    OpenToOverdub,
    RestWithTake,
    RestWithoutTake,
};

struct SamplerStep {
    SamplerStatus from;
    SamplerEvent event;
    SamplerStatus to;
};

/// What leads where. Any other event means nothing in that status.
inline constexpr auto kSamplerSteps = [] {
    using enum SamplerStatus;
    using E = SamplerEvent;
    return std::to_array<SamplerStep>({
        {Empty, E::Record, Armed},
        {Stopped, E::Record, Armed},
        {Armed, E::Begin, Recording},
        {Recording, E::CloseLoop, Playing},
        {FinishingRecording, E::CloseLoop, Playing},

        {Stopped, E::Play, Opening},
        {Opening, E::OpenToPlay, Playing},
        {Opening, E::OpenToOverdub, Overdubbing},
        {FinishingRecording, E::PlayRecording, Opening},
        {Playing, E::Overdub, Overdubbing},
        {Overdubbing, E::Overdub, Playing},

        {Armed, E::Stop, Finishing},
        {Recording, E::Stop, FinishingRecording},
        {Opening, E::Stop, Finishing},
        {Playing, E::Stop, StoppingPlayback},
        {Overdubbing, E::Stop, StoppingOverdub},
        {Recording, E::End, FinishingRecording},  // the disk was too slow
        {StoppingPlayback, E::End, Finishing},
        {StoppingOverdub, E::End, Finishing},

        {NoBuffers, E::WorkOnFiles, Finishing},
        {Empty, E::WorkOnFiles, Finishing},
        {Stopped, E::WorkOnFiles, Finishing},
        {Opening, E::RestWithTake, Stopped},  // it could not be opened
        {Opening, E::RestWithoutTake, Empty},
        {FinishingRecording, E::RestWithTake, Stopped},
        {FinishingRecording, E::RestWithoutTake, Empty},
        {Finishing, E::RestWithTake, Stopped},
        {Finishing, E::RestWithoutTake, Empty},
    });
}();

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
