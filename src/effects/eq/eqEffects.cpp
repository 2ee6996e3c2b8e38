/*
 * Gathers the equalisers and wahs into one list of effects. Equalisers made of circuit stages
 * differ only in their design, so a template makes their entries; the wahs have classes of their
 * own. The lists of other sources are joined on behind, and callers see one span.
 */
#include "effects/circuit/CircuitFx.h"
#include "effects/eq/equalisers/bandEqualisers.h"
#include "effects/eq/wahs/FxCryWah.h"
#include "effects/eq/wahs/FxWahHD.h"
#include "effects/families.h"

namespace {

// The design is a template argument, not a function argument, because make needs it at compile
// time to form a separate factory for it. It must therefore be an object with static storage.
template <const CircuitDesign& design>
constexpr EffectEntry equaliser(const char* key, const char* name, const char* kind) {
    return {key, make<CircuitFx, design>, Category::FILT, name, kind, Figure::Equaliser};
}

// clang-format off
constexpr EffectEntry
    kEQ10 =       equaliser<FxEQ10>(            "Ulvo2.EQ10",       "Ten Bands",  "Equaliser, every octave"),
    kEQ4 =        equaliser<FxEQ4>(             "Ulvo2.EQ4",        "Four Bands", "Equaliser, quick and broad"),
    kEQ6 =        equaliser<FxEQ6>(             "Ulvo2.EQ6",        "Six Bands",  "Equaliser for the guitar's octaves"),
    kBassEQ =     equaliser<FxBassEQ>(          "Ulvo2.BassEQ",     "Bass Bands", "Equaliser for basses"),
    kAcousticEQ = equaliser<fxAcousticEQVantle>("Ulvo2.AcousticEQ", "Wood Sweep", "Equaliser, acoustic, two mids to place"),
    kCryWah =     startingSofter(10, {"Ulvo2.CryWah", make<FxCryWah>, Category::FILT, "Cry", "Wah pedal, sharp and simple", Figure::Wah});

// The pairs share one entry: alsoAs repeats it under another key, so a change to the named
// constant reaches both.
constexpr EffectEntry kEffects[] = {
    kEQ10,       alsoAs("VANTLE.EQ10", kEQ10),
    kEQ4,        alsoAs("VANTLE.EQ4", kEQ4),
    kEQ6,        alsoAs("VANTLE.EQ6", kEQ6),
    kBassEQ,     alsoAs("VANTLE.BassEQ", kBassEQ),
    kAcousticEQ, alsoAs("VANTLE.AcousticEQ", kAcousticEQ),
    kCryWah,     alsoAs("VANTLE.CryWah", kCryWah), alsoAs("CryWah", kCryWah),
    {"Ulvo2.WahHD", make<FxWahHD>, Category::FILT, "Talking", "Wah for foot, slow wave or touch", Figure::Wah},
    equaliser<fxAcousticEQ>("AcousticEQ", "Wood Bands",  "Equaliser for acoustic guitars"),
    equaliser<FxPostEQ>(    "PostEQ",     "Final Touch", "Equaliser with a middle to place"),
    equaliser<FxPreEQ>(       "PreEQ",      "First Touch", "Equaliser for the front of the chain"),
    equaliser<fxPQ4Brannt>(   "PQ4Brannt",  "Wide Sweep",  "Equaliser, parametric, 18 dB each way"),
    equaliser<fxPresonusEQ3B>("Ulvo2.EQ3B", "Three Bells", "Equaliser, parametric, with a low cut"),
    equaliser<FxHpfPro>("HPFPRObass", "Tight Lows", "High-pass filter for basses"),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> eqEffects() {
    // Static, so that the joining is done once, on the first call, and the returned span still
    // points at living entries after the function ends. Doing it inside the function also avoids
    // relying on the order in which sources initialise their globals.
    static const auto all =
        joined({kEffects, splitEqualiserEffects(), programEqualiserEffects(), firEqualiserEffects(),
                autoWahEffects(), envelopeFilterEffects()});
    return all;
}
