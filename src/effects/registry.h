#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "effects/Figure.h"
#include "effects/frame/IFxCommon.h"

/// Effects that can take each other's place: amps, dynamics, filters, drives, modulation with
/// pitch, delays and reverbs.
enum class Category : uint8_t { Amp, NG, FILT, STOMP, MOD, DLY, RVB };
/// As events and screens name them.
inline constexpr const char* kCategoryKeys[] = {"Amp", "NG", "FILT", "STOMP", "MOD", "DLY", "RVB"};
constexpr const char* keyOf(Category category) { return kCategoryKeys[static_cast<int>(category)]; }

/// What an effect has to do with loudspeakers, so that an amp is heard through exactly one.
enum class CabinetRole {
    None,
    Needs,  // an amp without a cabinet of its own
    Is,
};

/// What the house knows of an effect before it exists. Each family lists its own in one table.
struct EffectEntry {
    const char* key;  // stored in presets
    std::unique_ptr<IFxCommon> (*create)();
    Category category;
    const char* name;  // on the tile: short, unique, says how it sounds
    const char* kind;  // second line: "Overdrive, tight lows"
    Figure figure;
    bool offered = true;   // in the picker
    int storeSortKey = 0;  // the picker shows lower ones first; for amps see ampGroups.h
    CabinetRole cabinet = CabinetRole::None;
    float startDb = 0.0f;  // of its trim when it is picked
};

/// The factory of a row: `make<FxVolume>` for an effect that is a class of its own, and
/// `make<MonoEcho, FxDelayBasic>` for an engine with the design that gives it its voice.
template <class Engine, const auto&... design>
std::unique_ptr<IFxCommon> make() {
    return std::make_unique<Engine>(design...);
}

/// Another key of the same effect, for the presets that hold it.
constexpr EffectEntry alsoAs(const char* key, EffectEntry entry) {
    entry.key = key;
    entry.offered = false;
    return entry;
}

/// The same row, softer or louder when it is picked: for what no knob can set right.
constexpr EffectEntry startingSofter(float byDb, EffectEntry entry) {
    entry.startDb = -byDb;
    return entry;
}
constexpr EffectEntry startingLouder(float byDb, EffectEntry entry) {
    return startingSofter(-byDb, entry);
}

/// A new effect, switched off and with its default values; null for a key that nobody knows.
std::unique_ptr<IFxCommon> createEffect(std::string_view key);
/// Null if unknown. Whatever follows a '!' in the key only tells variants apart.
const EffectEntry* findEffect(std::string_view key);
/// The rows of all families, as they list them.
std::span<const EffectEntry> listEffects();
/// In ascending byte order.
const std::vector<std::string>& listEffectKeys();
