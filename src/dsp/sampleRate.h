#pragma once

#include <atomic>

/// The rate of all sound processing, in Hz. It changes only while the device is stopped; effects
/// and filters read it when they are designed.
inline std::atomic<float> g_sampleRate{44100.0f};
