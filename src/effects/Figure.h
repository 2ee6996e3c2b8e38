#pragma once

#include <cstdint>
#include <string_view>

/// What the face of an effect shows. The picker goes by this order, from gentle to wild.
enum class Figure : uint8_t {
    // clang-format off
    Gate, Compressor, Boost, Overdrive, Distortion, Fuzz, Equaliser, Wah,
    Chorus, Flanger, Phaser, Rotary, Tremolo, Delay, Echo, PingPong, Room, Hall, Plate, Spring,
    // Here its order ends: none of these comes before another.
    Reverb, PitchSweep, PitchDive, OctavePair, OctaveStack, OctaveBelow, Divider, DividerRound,
    Harmony, Synth, GuitarBody, GuitarString, Other,
    // A case with a window: the cones of a cabinet, or the light of a group of amps.
    OneCone, TwoCones, FourCones,
    Clean, Crunch, HighGain, Bass, Acoustic,
    // clang-format on
};

constexpr bool hasWindow(Figure figure) { return figure >= Figure::OneCone; }
constexpr bool isCabinet(Figure figure) { return hasWindow(figure) && figure <= Figure::FourCones; }

/// As QML and the files of packs name it: "ping pong".
const char* wordOf(Figure figure);
/// Figure::Other for a word that nobody knows.
Figure figureNamed(std::string_view word);
