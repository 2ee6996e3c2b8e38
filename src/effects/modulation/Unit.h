#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/toInt.h"
#include "effects/frame/OnePerRow.h"
#include "effects/frame/ParamRow.h"
#include "effects/frame/knobLaws.h"

/// How the way of a knob becomes the size of what it turns.
enum class Law : uint8_t {
    Linear,
    Tapered,  // fine at the low end, for the speed of an LFO
    Even,     // the same ratio for the same way, for frequencies
    Code,     // `from` and the number of the list's entry, up to `to`
};

/// What one parameter does: it turns a field of the sound's description from one size to another.
template <class Sound>
struct Turn {
    float Sound::*field;
    float from = 0.0f;
    float to = 1.0f;
    Law law = Law::Linear;

    float at(float value) const noexcept {
        if (law == Law::Code)
            return std::clamp(from + static_cast<float>(codeIndex(value)), from, to);
        const float way = turned(value);
        switch (law) {
            case Law::Even: return from * std::pow(to / from, way);
            case Law::Tapered: return from + (to - from) * KnobTaper::gainAt(0, way);
            default: return from + (to - from) * way;
        }
    }
};

/// One modelled unit: the rows of its panel, what each of them turns, and the rest of its sound.
template <class Sound>
struct Unit {
    std::span<const ParamRow> rows;
    std::span<const Turn<Sound>> turns;
    Sound sound;
    int channels = 1;
    OnePerRow checked{rows.size(), turns.size()};
};

/// From 0.1 to 10 Hz, the speed of every LFO.
template <class Sound>
constexpr Turn<Sound> kRateTurn = {&Sound::rateHz, 0.1f, 10.0f, Law::Tapered};
