#pragma once

#include "effects/Figure.h"

// The hundreds of an amp's sort key are its group, which also gives the colour of its light.

inline constexpr int kCleanAmps = 100;
inline constexpr int kCrunchAmps = 200;
inline constexpr int kHighGainAmps = 300;
inline constexpr int kBassAmps = 400;
inline constexpr int kAcousticAmps = 500;
inline constexpr int kPlayersAmps = 600;

/// The light behind an amp's window. The player's own are lit like crunch.
constexpr Figure ampFigure(int storeSortKey) {
    switch (storeSortKey / 100 * 100) {
        case kCleanAmps: return Figure::Clean;
        case kHighGainAmps: return Figure::HighGain;
        case kBassAmps: return Figure::Bass;
        case kAcousticAmps: return Figure::Acoustic;
        default: return Figure::Crunch;
    }
}
