#include "effects/builder/cabinets/olvexAmp2Cab.h"
#include "effects/builder/cabinets/olvexAmp2Celestion.h"
#include "effects/builder/cabinets/olvexCab.h"
#include "effects/builder/cabinets/olvexCabAMCombine.h"
#include "effects/builder/equalisers.h"
#include "effects/builder/olvexTonestack.h"
#include "effects/builder/olvexTransformer.h"
#include "effects/builder/pedals/fxOlvexPedalPower.h"
#include "effects/builder/pedals/pedalStages.h"
#include "effects/builder/poweramps/powerAmpParts.h"
#include "effects/builder/preamps/preampParts.h"
#include "effects/builder/responses/CombineFIR.h"
#include "effects/builder/responses/FIRDataCheck.h"
#include "effects/builder/responses/ToneMatching.h"
#include "effects/builder/responses/olvexIRLoader.h"
#include "effects/eq/equalisers/bandEqualisers.h"
#include "effects/families.h"

namespace {

// Amplifiers and pedals that players build know these, the picker doesn't.
template <const BuilderDesign& design>
constexpr EffectEntry stage(const char* key, const char* name) {
    return {key, make<BuilderFx, design>, "Amp", name, "Stage of an amplifier", "other", false};
}
template <const BuilderDesign& design>
constexpr EffectEntry equaliser(const char* key, const char* name) {
    return {key, make<BuilderFx, design>, "FILT", name, "Equaliser", "equaliser", false};
}
template <class Fx>
constexpr EffectEntry response(const char* key, const char* name) {
    return {key, make<Fx>, "FILT", name, "Stage of an amplifier", "other", false};
}
constexpr EffectEntry cabinet(EffectEntry entry) {
    entry.cabinet = CabinetRole::Is;
    return entry;
}

// clang-format off
constexpr EffectEntry kPedalPower = {"XD.Power", make<fxOlvexPedalPower>, "NG", "Pedal Supply", "Stage of a pedal", "compressor", false};

constexpr EffectEntry kEffects[] = {
    cabinet({"olvex.cab2", make<olvexAmp2Cab>, "FILT", "Cabinet", "Speakers before two microphones", "cabinet 2"}),
    cabinet(response<olvexAmp2Celestion>("olvex.cab2celestion", "Speakers by Name")),
    cabinet(response<olvexCab>(          "olvex.cab",           "Older Cabinet")),
    cabinet(response<olvexCabAMCombine>( "olvex.CabAMCombine",  "Cabinet of Its Own")),
    cabinet(response<olvexIRLoader>(     "olvex.IRLoader",      "Own Response")),
    response<ToneMatching>(      "olvex.toneMatching",  "Tone Match"),
    response<FIRDataCheck>(      "olvex.BinaryDataCheck", "Response Check"),
    response<CombineFIR>(        "olvex.combineFIR",    "Response Maker"),
    stage<olvexPreamp>(      "olvex.preamp",       "Preamp"),
    stage<olvexPreampGlassy>("olvex.glassypreamp", "Glassy Preamp"),
    stage<olvexPreampBlues>( "olvex.bluespreamp",  "Blues Preamp"),
    stage<olvexPreampBass>(  "olvex.basspreamp",   "Bass Preamp"),
    stage<olvexPreampCrunch>("olvex.crunchpreamp", "Crunch Preamp"),
    stage<olvexPreampMetal>( "olvex.metalpreamp",  "Metal Preamp"),
    stage<olvexPoweramp>(      "olvex.poweramp",       "Power Amp"),
    stage<olvexPowerampCrunch>("olvex.crunchpoweramp", "Crunch Power Amp"),
    stage<olvexPowerampGlassy>("olvex.glassypoweramp", "Glassy Power Amp"),
    stage<olvexPowerampBlues>( "olvex.bluespoweramp",  "Blues Power Amp"),
    stage<olvexPowerampMetal>( "olvex.metalpoweramp",  "Metal Power Amp"),
    stage<olvexPowerampBass>(  "olvex.basspoweramp",   "Bass Power Amp"),
    {"olvex.transformer", make<olvexTransformer>,               "NG",    "Transformer",   "Stage of an amplifier",           "compressor", false},
    {"olvex.tonestack",   make<olvexTonestackReorderParameter>, "FILT",  "Tone Stack",    "Stage of an amplifier",           "equaliser", false},
    equaliser<olvexPeaveyEQ>( "olvex.peaveyeq", "Eight Fixed Bands"),
    equaliser<olvexEQ>(       "olvex.eq",       "Eight Free Bands"),
    equaliser<olvexEQ5>(      "olvex.eq5",      "Five Free Bands"),
    equaliser<fxOlvexDistGEQ>("XD.GEQ",         "Pedal Bands"),
    {"XD.EQ",       make<CircuitFx, FxPostEQ>,            "FILT",  "Pedal Tone",     "Stage of a pedal", "equaliser",  false},
    {"XD.Filter",   make<BuilderFx, fxOlvexDistFilter>,   "FILT",  "Pedal Cuts",     "Stage of a pedal", "filter",     false},
    {"XD.PreDist",        make<BuilderFx, fxOlvexDistPreDist>,  "STOMP", "Pedal Clipper", "Stage of a pedal",                "distortion", false},
    {"XD.PostDist",       make<BuilderFx, fxOlvexDistPostDist>, "STOMP", "Pedal Drive",   "Stage of a pedal",                "distortion", false},
    kPedalPower, alsoAs("OlvexPedal.Power", kPedalPower),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> builderEffects() { return kEffects; }
