#pragma once

#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

// What the tables of the pitch effects share.

/// A menu of stops for a parameter whose range is reported as continuous.
constexpr ParamRow stopsRow(const char* label, float initial, ParamText text,
                            std::span<const float> stops) {
    return {.label = label,
            .initial = initial,
            .control = Control::List,
            .text = text,
            .stops = stops,
            .shown = text};
}
