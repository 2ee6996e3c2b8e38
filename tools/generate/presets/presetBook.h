#pragma once

#include <span>
#include <vector>

/// The places of every preset that ships with the program, from the guitar on. A player can't add
/// one: whatever a sound may need is there, and what it doesn't is off.
enum Place { Gate, Squeeze, Wah, Drive, Amp, Cabinet, Motion, Echo, Room, kPlaces };

struct Knob {
    const char* label;  // on the effect's panel
    float value;
};

/// An effect that is on. Knobs that aren't named keep their own values.
struct Used {
    Place place;
    const char* effect;
    std::vector<Knob> knobs = {};
};

struct PresetSheet {
    const char* name;
    const char* category;
    const char* description;
    /// The amp's knob that sets how loud it is. The cabinet stays at 0 dB: heads that are picked
    /// are levelled for that.
    const char* level;
    std::vector<Used> used;
};

/// What stands, switched off, in the places that a preset leaves.
extern const char* const kSpare[kPlaces];
/// The first of them is what a new player hears first.
std::span<const PresetSheet> factorySheets();
