/*
 * Collects the catalogue of the dynamics family: compressors, gates, a limiter and level tools.
 * Compressors and gates that differ only in their design share one class, and two templates bind a
 * design to it as a template argument; effects with a class of their own name it directly.
 * dynamicsEffects() puts the entries listed here first and then joins the lists that the other
 * functions of the family give out, once, on its first call.
 */
#include "effects/dynamics/compressors/compressors.h"
#include "effects/dynamics/level/FxVolume.h"
#include "effects/dynamics/noise/gates.h"
#include "effects/families.h"

namespace {

// The design is a reference parameter, so it needs static storage duration, but its value may be
// defined in another source file.
template <const CompressorDesign& design>
constexpr EffectEntry compressor(const char* key, const char* name, const char* kind) {
    return {key, make<PeakCompressor, design>, Category::NG, name, kind, Figure::Compressor};
}

template <const GateDesign& design>
constexpr EffectEntry gate(const char* key, const char* name, const char* kind) {
    return {key, make<ThreeBandGate, design>, Category::NG, name, kind, Figure::Gate};
}

// clang-format off
constexpr EffectEntry
    kRedComp =     compressor<FxRedComp>("Ulvo2.RedComp", "Red Squeeze", "Compressor, singing sustain"),
    kOpticalComp = compressor<fxBBEOpticalComp>("Ulvo2.BBEOpticalComp", "Light Squeeze", "Compressor, slow and soft"),
    kBlueComp =    compressor<FxBlueCompVantle>("Ulvo2.BlueComp",       "Blue Squeeze",  "Compressor with tone and attack"),
    kBlendComp =   compressor<FxComp>(          "Ulvo2.Compressor",     "Blend Squeeze", "Compressor, mixed with the dry sound"),
    kClearComp =   compressor<fxKeeleyComp>("Ulvo2.KeeleyComp", "Clear Squeeze", "Compressor with an input gain"),
    kBasicGate =   gate<fxNoisegateBasic>("Ulvo2.NoiseGate", "Still", "Gate, mutes or only reduces"),
    kOneKnobGate = gate<fxISPDecimatorG>("Ulvo2.ISPDecimator", "Dead Quiet", "Gate with one knob"),
    kBassComp =    {"Ulvo2.BassComp", make<FxBassComp>, Category::NG, "Bass Squeeze", "Compressor for basses", Figure::Compressor},
    kVolume =      {"Ulvo2.Volume",   make<FxVolume>,   Category::NG, "Volume",       "Volume pedal",          Figure::Boost};

// An entry with two keys is a named constant, so that alsoAs can list the same effect again under
// the second key; those with one key are built in place.
constexpr EffectEntry kEffects[] = {
    kRedComp,     alsoAs("VANTLE.RedComp", kRedComp),
    kOpticalComp, alsoAs("VANTLE.BBEOpticalComp", kOpticalComp),
    kBlueComp,    alsoAs("VANTLE.BlueComp", kBlueComp),
    kBassComp,    alsoAs("VANTLE.BassComp", kBassComp),
    kBlendComp,   alsoAs("VANTLE.Compressor", kBlendComp),
    kClearComp,   alsoAs("VANTLE.KeeleyComp", kClearComp),
    compressor<fxCompressor>("Compressor", "Fast Squeeze", "Compressor, holds every peak"),
    compressor<FxBlueComp>("BlueComp", "Soft Squeeze", "Compressor, keeps some of the touch"),
    compressor<FxLA2AComp>("LA2AComp", "Studio Squeeze", "Compressor, even and unnoticed"),
    gate<fxNoisegate>("Noisegate", "Quiet", "Gate in three bands"),
    gate<fxOlvexAmpNoisegate>("olvex.noisegate", "Quiet Amp", "Gate, gentle on soft notes"),
    gate<fxNoisegateOrrel>("NoisegateOrrel", "Keyed Quiet", "Gate, listens to the clean guitar"),
    kBasicGate,   alsoAs("VANTLE.NoiseGate", kBasicGate),
    kOneKnobGate, alsoAs("VANTLE.ISPDecimator", kOneKnobGate),
    kVolume,      alsoAs("VANTLE.Volume", kVolume),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> dynamicsEffects() {
    // Static, so that the joined list is built once and outlives the returned span; a later call
    // only hands out a new view of it.
    static const auto all =
        joined({kEffects, studioCompressorEffects(), advancedCompressorEffects(),
                multibandCompressorEffects(), humAndHissEffects(), autoGainEffects(),
                limiterEffects(), acousticPreampEffects()});
    return all;
}
