/*
 * Describes the rotary speakers as constant tables for RotarySpeaker. The units share the speed
 * switch and the two level knobs and differ in speeds, microphones and crossover; rotaryEffects()
 * hands out their list.
 */
#include "effects/families.h"
#include "effects/modulation/lines/RotarySpeaker.h"
#include "effects/modulation/panels.h"

namespace {

using Sound = RotarySound;

// clang-format off
constexpr ParamRow kSpeedRow = switchRow("Speed", 0.0f,
    [](float value) -> std::wstring { return value > 0.5f ? L"Fast" : L"Slow"; }).withNames();
constexpr RotaryTurn kFast  = {&Sound::fast};
constexpr RotaryTurn kHorn  = {&Sound::hornLevel, 0.0f, 2.0f};
constexpr RotaryTurn kDrum  = {&Sound::drumLevel, 0.0f, 2.0f};

constexpr ParamRow kRows[] = {kSpeedRow, knobRow("Horn", 0.50f), knobRow("Drum", 0.50f)};
constexpr RotaryTurn kTurns[] = {kFast, kHorn, kDrum};
// The empty braces keep the defaults of RotarySound: 0.8 Hz slow and 6.7 Hz fast.
constexpr RotaryUnit FxLeslie = {kRows, kTurns, {}, 2};
constexpr RotaryUnit fxOlvexMod1Rotary = {kRows, kTurns, {.slowHz = 0.9f, .fastHz = 6.2f, .apart = 0.5f}, 2};

constexpr ParamRow kRackRows[] = {
    kSpeedRow, knobRow("Horn", 0.50f), knobRow("Drum", 0.50f), knobRow("Slow Rate", 0.50f),
    knobRow("Fast Rate", 0.50f), knobRow("Mix", 1.00f),
};
// Both ranges have those defaults in their middle under Law::Even: the root of 0.3 * 2.13 is about
// 0.8 and the root of 4 * 11.2 about 6.7. At 0.50 the rack thus turns as fast as FxLeslie.
constexpr RotaryTurn kRackTurns[] = {
    kFast, kHorn, kDrum, {&Sound::slowHz, 0.3f, 2.13f, Law::Even}, {&Sound::fastHz, 4.0f, 11.2f, Law::Even},
    {&Sound::mix},
};
// The lower crossover gives the horn more of the sound, and closeness above 1 widens its swings.
constexpr RotaryUnit fxRotaryRack = {kRackRows, kRackTurns, {.crossoverHz = 500.0f, .closeness = 1.7f}, 2};

constexpr EffectEntry kEffects[] = {
    {"Leslie01",         make<RotarySpeaker, FxLeslie>,          Category::MOD, "Turning Horn", "Rotary speaker",               Figure::Rotary},
    {"OlvexMod1.Rotary", make<RotarySpeaker, fxOlvexMod1Rotary>, Category::MOD, "Wide Horn",    "Rotary speaker, wide",         Figure::Rotary},
    {"Ulvo2.RotaryRack", make<RotarySpeaker, fxRotaryRack>,      Category::MOD, "Carousel",     "Rotary speaker, all controls", Figure::Rotary},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> rotaryEffects() { return kEffects; }
