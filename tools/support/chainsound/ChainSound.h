#pragma once

#include <span>
#include <vector>

#include "engine/chain/SoundFlowModel.h"

/// What a chain makes of a guitar, as it arrives at the output slider.
struct ChainSound {
    /// From a chain that has found its levels, at 44,100 Hz.
    static ChainSound of(SoundFlowModel& chain, std::span<const float> guitar);

    double lufs() const;
    /// The highest sample, in dB of full scale.
    double peakDb() const;

    std::vector<std::vector<float>> channels;
};

/// In LUFS, at the output slider: the mean over the ways to play a guitar. One alone would tell
/// little of the others, as gain evens out what a clean amp lets through.
double typicalLoudness(SoundFlowModel& chain);
