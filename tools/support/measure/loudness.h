#pragma once

#include <span>
#include <vector>

// How loud a sound is to the ear, after ITU-R BS.1770: its K-weighting lifts the highs and leaves
// out the lowest lows. Minus infinity for silence.

/// Of all channels together, in LUFS, without the pauses.
double loudness(std::span<const std::vector<float>> channels, double sampleRate);
/// Of one channel at g_sampleRate from its start to its end, pauses and all.
double loudnessDb(std::span<const float> sound);
