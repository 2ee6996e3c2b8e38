#pragma once

#include <vector>

/// The guitar that tone, level and cost are measured with: 24 seconds, straight from the pickup.
/// Single notes, chords, palm mutes, silence. The same notes at any rate, with peaks at -10 dBFS.
std::vector<float> testGuitar(float sampleRate);
/// As loud as people play: from both speakers, recorded guitars have -22 to -24 LUFS.
inline constexpr double kPlayedLufs = -24.0;
/// The test guitar at this loudness.
std::vector<float> playedGuitar(float sampleRate, double lufs = kPlayedLufs);
/// The same, then its single notes, chords, palm mutes and arpeggio alone, each as loud.
std::vector<std::vector<float>> waysToPlay(float sampleRate);

/// The same guitar as it is played for an analysis, for 5.5 seconds: the six strings one after
/// another at one fret, left to ring and then damped.
std::vector<float> sixStringsAt(int fret, float sampleRate);
