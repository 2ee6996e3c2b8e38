/*
 * Builds one effect out of two octave circuits, five fuzzes and an equaliser, all laid out as
 * constant stages for CircuitFx. The wet path runs through the modern octave, the chosen fuzz and
 * the vintage octave in turn; it is then mixed with the dry sound, and equaliser and level work on
 * both. Circuits are switched by path gains worked out from the controls.
 */
#include "effects/drive/fxFuzzModeler.h"

#include <cmath>

#include "dsp/envelopes/MixGlide.h"
#include "effects/drive/fuzzCircuits.h"
#include "effects/frame/rows.h"

using namespace stage;
// clang-format off

namespace {

// Positions in kControls, used by the rules that read raw values. The five bands fill 6 to 10,
// hence the jump to 11; moving a row means changing this too.
enum { Octave, Flavour, FuzzAmount, Blend, Type, FuzzOn, DryWet = 11 };

constexpr const wchar_t* kTypeNames[] = {L"60's Vintage", L"Muffin", L"Si Fuzz", L"Ge Fuzz", L"Blackbox"};
constexpr float kTypes[] = {0.0f, 0.1f, 0.2f, 0.3f, 0.4f};
constexpr int kNoType = -1;

// Rounding forgives inexact floats: 0.3 gives 3, 0.44 still gives 4, 0.46 gives 5 and so no type.
int typeOf(float value) {
    const float nearest = std::round(10.0f * value);
    return nearest >= 0.0f && nearest < std::size(kTypes) ? static_cast<int>(nearest) : kNoType;
}
template <int type>
bool isType(float value) { return typeOf(value) == type; }

// The check must come first, as kNoType would index the names at -1.
std::wstring typeText(float value) { return isType<kNoType>(value) ? L"empty" : kTypeNames[typeOf(value)]; }
std::wstring typePreview(float value) { return isType<kNoType>(value) ? text::tenths(value) : typeText(value); }
std::wstring octaveText(float value) { return L"Octave " + text::onOff(value); }
std::wstring flavourText(float value) { return aboveHalf(value) ? L"Modern" : L"Vintage"; }
std::wstring fuzzText(float value) { return L"FUZZ " + text::onOff(value); }
// Must agree with the ranges of -12 to 12 dB in kStages: 0.75 reads 6.0 dB.
std::wstring bandText(float value) { return formatWide(L"%1.1f dB", 24.0f * value - 12.0f); }
std::wstring blendText(float value) {
    return formatWide(L"Fuzz %1.0f%% Oct %1.0f%%", 100.0f - 100.0f * value, 100.0f * value);
}
std::wstring dryWetText(float value) {
    return formatWide(L"Dry %1.0f%%  Wet %1.0f%%", 100.0f * dryAt(value), 100.0f * wetAt(value));
}

constexpr ParamRow bandRow(const char* label) {
    return ParamRow{label, 0.5f, Control::CentredKnob, bandText}.inCard("Equaliser");
}
constexpr ParamRow kControls[] = {
    switchRow("Octave",  1.0f, octaveText).headOfCard("Octave"),
    switchRow("Flavour", 0.0f, flavourText).withNames().inCard("Octave"),
    knobRow("Amount", 0.5f).inCard("Fuzz"),
    ParamRow{"Blend", 0.2f, Control::Knob, blendText}.inCard("Octave"),
    ParamRow{"Type",  0.3f, Control::List, typeText, typePreview, 1, kTypes}.inCard("Fuzz"),
    switchRow("Fuzz", 1.0f, fuzzText).headOfCard("Fuzz"),
    bandRow("Low"), bandRow("Bass"), bandRow("Low Mid"), bandRow("High Mid"), bandRow("Treble"),
    {"Dry/Wet",  1.0f, Control::Knob, dryWetText},
    {"Level",    0.3f},
};

/// Where the octave of this flavour isn't heard, the blend stands at its first end.
template <bool modern, float (*share)(float)>
bool blended(std::span<const float> values, StageNumbers& n) {
    const bool isHeard = aboveHalf(values[Octave]) && aboveHalf(values[Flavour]) == modern;
    n = {share(isHeard ? knobAt(values, Blend) : 0.0f)};
    return true;
}
// Fuzz off mutes the whole wet path, octaves included. The dry path keeps its own gain.
bool wetGain(std::span<const float> values, StageNumbers& n) {
    n = {aboveHalf(values[FuzzOn]) ? wetAt(knobAt(values, DryWet)) : 0.0f};
    return true;
}
template <int type>
constexpr Amount kChosen = pick("Type", isType<type>, 1, 0);

constexpr Stage kShiftedOctave[] = {octaveUp(), gain(1.5), lowPass(2400, 0.7)};
constexpr Stage kModernOctave[] = {
    path(1).by(blended<true, dryAt>),
    path(0, kShiftedOctave).by(blended<true, wetAt>),
};
// One gain is 1 and the others are 0, since typeOf() gives a single answer. The last path has no
// stages, so an unknown type passes the sound on unchanged.
constexpr Stage kCircuits[] = {
    path(kChosen<0>, fuzzCircuit::kVintage),
    path(kChosen<1>, fuzzCircuit::kMuffin),
    path(kChosen<2>, fuzzCircuit::kSilicon),
    path(kChosen<3>, fuzzCircuit::kGermanium),
    path(kChosen<4>, fuzzCircuit::kBlackbox),
    path(kChosen<kNoType>),
};
constexpr Stage OctaveUpRectifier[] = {
    up(), antiAlias(), squarer(4), antiAlias(), down(),
    onePoleHighPass(31),
    lowShelf(6, 150, 4),
};
constexpr Stage kVintageOctave[] = {
    path(1).by(blended<false, dryAt>),
    path(0, OctaveUpRectifier).by(blended<false, wetAt>),
};
constexpr Stage kWet[] = {paths(kModernOctave), paths(kCircuits), paths(kVintageOctave)};
constexpr Stage kDryAndWet[] = {
    path(map("Dry/Wet", dryAt)),
    path(1, kWet).by(wetGain),
};
constexpr Stage kStages[] = {
    paths(kDryAndWet),
    lowShelf(range("Low", -12, 12), 600, 4),
    peak(range("Bass", -12, 12), 100, 1),
    peak(range("Low Mid", -12, 12), 400, 1.5),
    peak(range("High Mid", -12, 12), 2000, 1.5),
    highShelf(range("Treble", -12, 12), 2000, 4),
    taper(0, "Level"),
};
constexpr CircuitDesign kDesign = {kControls, kStages};

}  // namespace

// clang-format on

fxFuzzModeler::fxFuzzModeler() : CircuitFx(kDesign) {}

// Answers an index outside the controls here, before the base class sees it.
std::wstring fxFuzzModeler::getParameterText(int32_t index) {
    return has(index) ? CircuitFx::getParameterText(index) : L"empty";
}
