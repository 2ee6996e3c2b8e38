/*
 * Declares the functions through which effects reach the registry, and joins several of their
 * lists into one. Each function returns a span, which owns nothing, so the entries behind it must
 * outlive every use of it. A constant array does this by itself; a vector from joined() has to be
 * kept somewhere lasting.
 */
#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "effects/registry.h"

// Every family of effects lists its own, in a file of this name in its folder.
std::span<const EffectEntry> ampEffects();
// Each of these needs exactly one definition with the same signature; if it is missing, the linker
// complains once something calls the function.
std::span<const EffectEntry> builderEffects();
std::span<const EffectEntry> driveEffects();
std::span<const EffectEntry> modulationEffects();
std::span<const EffectEntry> delayEffects();
std::span<const EffectEntry> reverbEffects();
std::span<const EffectEntry> dynamicsEffects();
std::span<const EffectEntry> eqEffects();
std::span<const EffectEntry> pitchEffects();
std::span<const EffectEntry> utilityEffects();

// What some of them join: a list for each kind, at the end of the file that describes it.
std::span<const EffectEntry> chorusEffects();
// Declaring a kind here doesn't list it anywhere: its entries appear in a family only if that
// family's function includes them.
std::span<const EffectEntry> flangerEffects();
std::span<const EffectEntry> phaserEffects();
std::span<const EffectEntry> tremoloEffects();
std::span<const EffectEntry> rotaryEffects();

std::span<const EffectEntry> monoEchoEffects();
std::span<const EffectEntry> pingPongEffects();
std::span<const EffectEntry> echoModuleEffects();
std::span<const EffectEntry> reverseDelayEffects();
std::span<const EffectEntry> clippingDelayEffects();
std::span<const EffectEntry> threeHeadEffects();
std::span<const EffectEntry> drumEchoEffects();
std::span<const EffectEntry> oneTapeEffects();
std::span<const EffectEntry> barPatternEffects();
std::span<const EffectEntry> loopedPatternEffects();
std::span<const EffectEntry> toneStageEffects();

std::span<const EffectEntry> roomReverbEffects();
std::span<const EffectEntry> voicedReverbEffects();
std::span<const EffectEntry> acousticReverbEffects();
std::span<const EffectEntry> rackReverbEffects();
std::span<const EffectEntry> ambientReverbEffects();
std::span<const EffectEntry> masteringReverbEffects();
std::span<const EffectEntry> plainSpringEffects();
std::span<const EffectEntry> springReverbEffects();
std::span<const EffectEntry> tankReverbEffects();

std::span<const EffectEntry> studioCompressorEffects();
std::span<const EffectEntry> advancedCompressorEffects();
std::span<const EffectEntry> multibandCompressorEffects();
std::span<const EffectEntry> humAndHissEffects();
std::span<const EffectEntry> autoGainEffects();
std::span<const EffectEntry> limiterEffects();
std::span<const EffectEntry> acousticPreampEffects();

std::span<const EffectEntry> splitEqualiserEffects();
std::span<const EffectEntry> programEqualiserEffects();
std::span<const EffectEntry> firEqualiserEffects();
std::span<const EffectEntry> autoWahEffects();
// Its definition returns a view of a constant array, so callers may keep the span.
std::span<const EffectEntry> envelopeFilterEffects();

std::span<const EffectEntry> glidePedalEffects();
std::span<const EffectEntry> octaverEffects();
std::span<const EffectEntry> polyOctaverEffects();
std::span<const EffectEntry> divePedalEffects();
std::span<const EffectEntry> harmonizerEffects();
std::span<const EffectEntry> dividerEffects();
std::span<const EffectEntry> synthEffects();

std::span<const EffectEntry> splitterEffects();
std::span<const EffectEntry> mixerEffects();
std::span<const EffectEntry> imagerEffects();

/// For families that list their effects kind by kind.
inline std::vector<EffectEntry> joined(std::initializer_list<std::span<const EffectEntry>> kinds) {
    // Copies the entries in the order of the arguments and keeps duplicates: lists of 6 and 3 give
    // 9, the six first. No kinds, or only empty ones, give an empty vector. Returning a span over
    // the unnamed result would leave it dangling.
    std::vector<EffectEntry> all;
    // Copies only the span on each turn; the entries themselves are copied by insert().
    for (const auto kind : kinds) all.insert(all.end(), kind.begin(), kind.end());
    return all;
}
