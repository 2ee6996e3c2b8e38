#pragma once

// The hundreds of an amp's sort key are its group, which also gives the colour of its light.

inline constexpr int kCleanAmps = 100;
inline constexpr int kCrunchAmps = 200;
inline constexpr int kHighGainAmps = 300;
inline constexpr int kBassAmps = 400;
inline constexpr int kAcousticAmps = 500;
inline constexpr int kPlayersAmps = 600;

/// The figure of an amp's face: the word for its light. The player's own are lit like crunch.
constexpr const char* ampFigure(int storeSortKey) {
    switch (storeSortKey / 100 * 100) {
        case kCleanAmps: return "clean";
        case kHighGainAmps: return "high gain";
        case kBassAmps: return "bass";
        case kAcousticAmps: return "acoustic";
        default: return "crunch";
    }
}
