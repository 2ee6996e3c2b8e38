#include "effects/dynamics/FxVolume.h"
#include "effects/dynamics/compressors.h"
#include "effects/dynamics/gates.h"
#include "effects/families.h"

namespace {

template <const CompressorDesign& design>
constexpr EffectEntry compressor(const char* key, const char* name, const char* kind) {
    return {key, make<PeakCompressor, design>, "NG", name, kind, "compressor"};
}

template <const GateDesign& design>
constexpr EffectEntry gate(const char* key, const char* name, const char* kind,
                           bool offered = true) {
    return {key, make<ThreeBandGate, design>, "NG", name, kind, "gate", offered};
}

// clang-format off
constexpr EffectEntry
    kRedComp =     compressor<FxRedComp>(       "Ulvo2.RedComp",        "Red Squeeze",   "Compressor, singing sustain"),
    kOpticalComp = compressor<fxBBEOpticalComp>("Ulvo2.BBEOpticalComp", "Light Squeeze", "Compressor, slow and soft"),
    kBlueComp =    compressor<FxBlueCompVantle>("Ulvo2.BlueComp",       "Blue Squeeze",  "Compressor with tone and attack"),
    kBassComp =    {"Ulvo2.BassComp", make<FxBassComp>, "NG", "Bass Squeeze", "Compressor for basses", "compressor"},
    kVolume =      {"Ulvo2.Volume",   make<FxVolume>,   "NG", "Volume",       "Volume pedal",          "boost"};

constexpr EffectEntry kEffects[] = {
    kRedComp,     alsoAs("VANTLE.RedComp", kRedComp),
    kOpticalComp, alsoAs("VANTLE.BBEOpticalComp", kOpticalComp),
    kBlueComp,    alsoAs("VANTLE.BlueComp", kBlueComp),
    kBassComp,    alsoAs("VANTLE.BassComp", kBassComp),
    compressor<fxCompressor>("Compressor", "Fast Squeeze",  "Compressor, holds every peak"),
    compressor<FxBlueComp>(  "BlueComp",   "Soft Squeeze",  "Compressor, keeps some of the touch"),
    compressor<FxLA2AComp>(  "LA2AComp",   "Studio Squeeze", "Compressor, even and unnoticed"),
    gate<fxNoisegate>(        "Noisegate",       "Quiet",       "Gate in three bands"),
    gate<fxOlvexAmpNoisegate>("olvex.noisegate", "Quiet Amp",   "Gate for amplifiers that players build", false),
    kVolume,      alsoAs("VANTLE.Volume", kVolume),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> dynamicsEffects() { return kEffects; }
