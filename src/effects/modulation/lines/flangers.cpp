/*
 * Describes the flangers as constant tables for MultiVoiceChorus, the same engine that the
 * choruses use. What sets them apart is a short delay swept in octaves and fed back into itself.
 * Rows and turns match by position, units add the fixed part of the sound, and flangerEffects()
 * hands out the finished list.
 */
#include "effects/families.h"
#include "effects/modulation/lines/MultiVoiceChorus.h"
#include "effects/modulation/panels.h"

namespace {

using Sound = ChorusSound;

constexpr ChorusTurn kRate = kRateTurn<Sound>;

constexpr ChorusVoice kTogether[] = {{0.0f, 1.0f, 1.0f}};
constexpr ChorusVoice kQuarterApart[] = {{0.0f, 1.0f, 0.0f}, {0.25f, 0.0f, 1.0f}};

// clang-format off
constexpr ParamRow kRateDepthFeedback[] = {
    knobRow("Rate", 0.10f), knobRow("Depth", 0.70f), knobRow("Feedback", 0.50f),
};
// A sweep in octaves multiplies the delay instead of adding to it, so it can't reach zero however
// short the delay is. Feedback ends below 1 because the loop has to die away: at 0.88 it takes 18
// rounds to fall to a tenth.
constexpr ChorusTurn kTurns[] = {kRate, {&Sound::octaves, 0.0f, 1.7f}, {&Sound::feedback, 0.0f, 0.88f}};
constexpr ChorusUnit FxFlanger = {kRateDepthFeedback, kTurns,
    {.delayMs = 2.2f, .highCutHz = 11000.0f, .shape = Lfo::Triangle, .voices = kTogether}, 2};

// Feedback below zero turns the sound over on each round, which puts the peaks of the comb where
// the other sign has its dips.
constexpr ChorusTurn kStereoTurns[] = {kRate, {&Sound::octaves, 0.0f, 2.0f}, {&Sound::feedback, 0.0f, -0.88f}};
constexpr ChorusUnit FxFlangerStereo = {kRateDepthFeedback, kStereoTurns,
    {.delayMs = 1.8f, .highCutHz = 14000.0f, .voices = kQuarterApart}, 2};

// The range in evenText repeats that of the delay's turn in kProTurns; change them together. The
// default of 0.45 reads 12^0.45, about 3.1 ms.
constexpr ParamRow kProRows[] = {
    knobRow("Rate", 0.10f), knobRow("Depth", 0.60f), knobRow("Feedback", 0.50f),
    knobRow("Delay", 0.45f, evenText<1, 12>), knobRow("Mix", 0.50f), kSyncRow,
};
// Each pair of arguments makes an array of its own, so units share one panel and differ only in
// the ends of two knobs.
template <float Feedback, float Octaves>
constexpr ChorusTurn kProTurns[] = {
    kRate, {&Sound::octaves, 0.0f, Octaves}, {&Sound::feedback, 0.0f, Feedback},
    {&Sound::delayMs, 1.0f, 12.0f, Law::Even}, {&Sound::mix}, {&Sound::sync},
};
constexpr ChorusUnit FxFlangerPro = {kProRows, kProTurns<0.90f, 1.5f>,
    {.highCutHz = 12000.0f, .shape = Lfo::Triangle, .voices = kTogether}, 2};
constexpr ChorusUnit FxFlangerProVantle2 = {kProRows, kProTurns<0.93f, 1.7f>,
    {.highCutHz = 15000.0f, .shape = Lfo::Triangle, .voices = kQuarterApart}, 2};
constexpr ChorusUnit fxOlvexMod1Flanger = {kProRows, kProTurns<-0.90f, 1.5f>,
    {.highCutHz = 16000.0f, .voices = kQuarterApart}, 2};

// Its switch recalls one famous sweep: slow, deep and sharp.
constexpr ChorusSound kRecalled = {.rateHz = 0.18f, .delayMs = 2.6f, .octaves = 1.9f, .feedback = 0.72f,
    .highCutHz = 10000.0f, .shape = Lfo::Triangle, .voices = kTogether};
constexpr ParamRow kEVHRows[] = {
    knobRow("Manual", 0.50f), knobRow("Width", 0.70f), knobRow("Speed", 0.10f), knobRow("Regen", 0.60f),
    switchRow("Recall", 0.0f),
};
// Manual runs backwards, from 8 ms down to 0.8 ms, so turning it up raises the comb. Its middle is
// 8 * 0.1^0.5, about 2.5 ms.
constexpr ChorusTurn kEVHTurns[] = {
    {&Sound::delayMs, 8.0f, 0.8f, Law::Even}, {&Sound::octaves, 0.0f, 1.9f}, kRate,
    {&Sound::feedback, 0.0f, 0.90f}, {&Sound::usesPreset},
};
// The unit holds only a pointer to kRecalled, which therefore has to outlive it, as a constant of
// the namespace does.
constexpr ChorusUnit fxEVH117Flanger = {kEVHRows, kEVHTurns,
    {.highCutHz = 10000.0f, .shape = Lfo::Triangle, .voices = kTogether, .preset = &kRecalled}, 2};

constexpr EffectEntry
    kTwinJets = {"Ulvo2.Flanger", make<MultiVoiceChorus, FxFlangerStereo>, Category::MOD, "Twin Jets", "Flanger, stereo",  Figure::Flanger},
    kTurbine =  {"Ulvo2.EVH117",  make<MultiVoiceChorus, fxEVH117Flanger>, Category::MOD, "Turbine",   "Flanger, vintage", Figure::Flanger};

constexpr EffectEntry kEffects[] = {
    {"Flanger",           make<MultiVoiceChorus, FxFlanger>,           Category::MOD, "Jet Trail",   "Flanger",                Figure::Flanger},
    kTwinJets, alsoAs("VANTLE.Flanger", kTwinJets),
    {"VANTLE.FlangerPro", make<MultiVoiceChorus, FxFlangerPro>,        Category::MOD, "Long Runway", "Flanger, all controls",  Figure::Flanger},
    {"Ulvo2.FlangerPro",  make<MultiVoiceChorus, FxFlangerProVantle2>, Category::MOD, "Wide Runway", "Flanger, stereo, sharp", Figure::Flanger},
    kTurbine, alsoAs("VANTLE.EVH117", kTurbine),
    {"OlvexMod1.Flanger", make<MultiVoiceChorus, fxOlvexMod1Flanger>,  Category::MOD, "Hollow Wind", "Flanger, hollow",        Figure::Flanger},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> flangerEffects() { return kEffects; }
