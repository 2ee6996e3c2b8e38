#pragma once

#include <vector>

// How the bodies of acoustic guitars ring, as impulse responses at the current rate. Main thread:
// calculated in a fraction of a millisecond.

enum class BodySet { Imager, Simulator };
inline constexpr int kBodies = 6;
inline constexpr const wchar_t* kBodyNames[kBodies] = {L"Dreadnought", L"Orchestra", L"Concert",
                                                       L"Jumbo",       L"Piezo",     L"Bluegrass"};

/// As many samples as take the time of `samples` at 44,100 Hz; there are 453.
std::vector<float> bodyResponse(BodySet set, int body, int samples);
/// A body in a room, late and long.
std::vector<float> roomyBodyResponse();
