#pragma once

#include <span>
#include <vector>

/// A sine of this amplitude.
std::vector<float> sineTone(float hz, float seconds, float sampleRate, float amplitude = 0.5f);

/// The amplitude of one frequency in a sound. Others count for less than -90 dB if they are more
/// than 4 periods of the whole sound away.
float toneLevel(std::span<const float> sound, double hz, double sampleRate);

/// The window of Blackman and Harris, over 0 to 2 pi. Its sides lie below -92 dB, and a tone is gone
/// 4 bins away.
double blackmanHarris(double angle);

/// The largest second difference: as high as a step in the sound, and next to nothing in a tone.
float sharpestBend(std::span<const float> sound);

/// The frequency of the strongest tone within a semitone of `aroundHz`, as cents from there.
float centsFrom(std::span<const float> sound, double aroundHz, double sampleRate);
