/*
 * Registers the stages from which players put together amplifiers and pedals, as one constant
 * table of entries. Small templates fill in what a group of rows has in common, such as category,
 * description and figure, and leave the key, the name and the design or class to the row. Rows
 * that differ in more than that are written out in full. builderEffects() hands the table out as a
 * view.
 */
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

// clang-format off
// Amplifiers and pedals that players build know these, the picker doesn't.
template <const BuilderDesign& design>
constexpr EffectEntry stage(const char* key, const char* name) {
    // The design is a template argument, so one class, BuilderFx, serves every stage and each
    // design still gets a factory of its own. A reference argument needs an object with static
    // storage, and BuilderFx relies on that too: it keeps a reference to the design, not a copy.
    // The closing false is what keeps the entry out of the picker.
    return {key, make<BuilderFx, design>, Category::Amp, name, "Stage of an amplifier", Figure::Crunch, false};
}
template <const BuilderDesign& design>
constexpr EffectEntry equaliser(const char* key, const char* name) {
    return {key, make<BuilderFx, design>, Category::FILT, name, "Equaliser", Figure::Equaliser, false};
}
template <class Fx>
constexpr EffectEntry response(const char* key, const char* name) {
    // Takes a class where stage() takes a design, since these effects bring code of their own
    // instead of a table of stages.
    return {key, make<Fx>, Category::FILT, name, "Stage of an amplifier", Figure::Other, false};
}
constexpr EffectEntry cabinet(EffectEntry entry) {
    // The entry comes in by value, so this marks a copy and can wrap any row while the table is
    // being built. Only the first five rows pass through it; the matching, checking and making of
    // responses are filters too, but don't count as cabinets.
    entry.cabinet = CabinetRole::Is;
    return entry;
}

// A constant of its own because the table lists it twice, under this key and under the second one
// that alsoAs() gives it. Both rows thus stay alike when the entry changes.
constexpr EffectEntry kPedalPower = {"XD.Power", make<fxOlvexPedalPower>, Category::NG, "Pedal Supply", "Stage of a pedal", Figure::Compressor, false};

// The first row leaves out the last field and so takes the default of EffectEntry, unlike the rows
// that say false. "XD.EQ" is built on plain CircuitFx, so it has neither coded lists nor texts
// that depend on several controls.
constexpr EffectEntry kEffects[] = {
    cabinet({"olvex.cab2", make<olvexAmp2Cab>, Category::FILT, "Cabinet", "Speakers before two microphones", Figure::TwoCones}),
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
    {"olvex.transformer", make<olvexTransformer>,               Category::NG,    "Transformer",   "Stage of an amplifier",           Figure::Compressor, false},
    {"olvex.tonestack",   make<olvexTonestackReorderParameter>, Category::FILT,  "Tone Stack",    "Stage of an amplifier",           Figure::Equaliser, false},
    equaliser<olvexPeaveyEQ>( "olvex.peaveyeq", "Eight Fixed Bands"),
    equaliser<olvexEQ>(       "olvex.eq",       "Eight Free Bands"),
    equaliser<olvexEQ5>(      "olvex.eq5",      "Five Free Bands"),
    equaliser<fxOlvexDistGEQ>("XD.GEQ",         "Pedal Bands"),
    {"XD.EQ",       make<CircuitFx, FxPostEQ>,            Category::FILT,  "Pedal Tone",     "Stage of a pedal", Figure::Equaliser,  false},
    {"XD.Filter",   make<BuilderFx, fxOlvexDistFilter>,   Category::FILT,  "Pedal Cuts",     "Stage of a pedal", Figure::Wah,     false},
    {"XD.PreDist",        make<BuilderFx, fxOlvexDistPreDist>,  Category::STOMP, "Pedal Clipper", "Stage of a pedal",                Figure::Distortion, false},
    {"XD.PostDist",       make<BuilderFx, fxOlvexDistPostDist>, Category::STOMP, "Pedal Drive",   "Stage of a pedal",                Figure::Distortion, false},
    kPedalPower, alsoAs("OlvexPedal.Power", kPedalPower),
};
// clang-format on

}  // namespace

// The table has static storage, so the view stays valid for the whole run, and its length follows
// the rows.
std::span<const EffectEntry> builderEffects() { return kEffects; }
