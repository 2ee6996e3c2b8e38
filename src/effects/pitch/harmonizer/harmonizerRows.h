#pragma once

#include <span>
#include <string>

#include "effects/frame/ParamRow.h"

/// The parameters of the harmonizer, and what their values mean.
namespace harmonizer {

enum Param { Sync, Time, Swing, Feedback, Mix, Scale, Key, Reserved, FirstVoice };
enum VoiceParam { Level, Interval, Octave };
inline constexpr int kPerVoice = 3;
inline constexpr int kVoices = 4;

std::span<const ParamRow> rows();

/// The delay time while it doesn't follow the tempo.
float freeSeconds(float value) noexcept;
/// From -1 to 1.
float swingOf(float value) noexcept;
/// From -8 to 8; 0 is unison.
int intervalOf(float value) noexcept;
/// From -1 to 1.
int octaveOf(float value) noexcept;

struct KeyOfVoices {
    int root;
    bool isMinor;

    std::wstring name() const;
};
/// C major for a value that names no root.
KeyOfVoices keyOf(float key, float scale) noexcept;

}  // namespace harmonizer
