#pragma once

#include "effects/reverb/springs/springrevb.h"

// clang-format off
// Levels, feedback, delay, model and mix; the three shelves; tone and the reverberator.
inline constexpr springrevb::Voice kTwinSpring = {
    0.329f, 0.5f, 0.151f, 0.562f, 0.0f, 0.411f,
    0.397f, 0.5f, 0.712f,   0.5f, 0.5f, 0.438f,   0.5f, 0.603f, 0.329f,
    0.603f, 0.767f, 0.247f, 0.808f, 0.5f, 0.5f,
};
inline constexpr springrevb::Voice kSurfSpring = {
    0.288f, 0.5f, 0.436f, 0.534f, 0.0f, 0.5f,
    0.0f, 0.5f, 0.397f,   0.5f, 0.644f, 0.479f,   0.397f, 0.6f, 0.712f,
    0.6f, 0.795f, 0.151f, 0.808f, 0.5f, 0.329f,
};
/// The small, dark tank inside a tape echo.
inline constexpr springrevb::Voice kShortSpring = {
    0.2f, 0.4f, 0.45f, 0.33f, 0.0f, 0.3f,
    0.1f, 0.5f, 0.3f,   0.5f, 0.5f, 0.5f,   0.5f, 0.5f, 0.5f,
    0.3f, 0.6f, 0.3f, 0.808f, 0.5f, 0.5f,
};
// clang-format on
