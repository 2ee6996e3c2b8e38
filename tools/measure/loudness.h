#pragma once

#include <span>

/// How loud a sound is to the ear, in dB below full scale: the mean power after the K-weighting of
/// ITU-R BS.1770, which lifts the highs and leaves out the lowest lows.
double loudnessDb(std::span<const float> sound);
