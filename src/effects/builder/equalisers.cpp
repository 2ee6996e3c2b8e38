#include "effects/builder/equalisers.h"

#include "dsp/math/gain.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"

using namespace stage;
using Kind = Stage::Kind;

namespace {

// Bands whose controls hold decibels, Hz and Q instead of the place of a knob.

// clang-format off
constexpr const char* kCard[] =  {"Band 1", "Band 2", "Band 3", "Band 4", "Band 5", "Band 6", "Band 7", "Band 8"};
constexpr const char* kGain[] =  {"Band 1 Gain", "Band 2 Gain", "Band 3 Gain", "Band 4 Gain", "Band 5 Gain", "Band 6 Gain", "Band 7 Gain", "Band 8 Gain"};
constexpr const char* kFreq[] =  {"Band 1 Freq", "Band 2 Freq", "Band 3 Freq", "Band 4 Freq", "Band 5 Freq", "Band 6 Freq", "Band 7 Freq", "Band 8 Freq"};
constexpr const char* kWidth[] = {"Band 1 Width", "Band 2 Width", "Band 3 Width", "Band 4 Width", "Band 5 Width", "Band 6 Width", "Band 7 Width", "Band 8 Width"};
constexpr const char* kOn[] =    {"Band 1 On", "Band 2 On", "Band 3 On", "Band 4 On", "Band 5 On", "Band 6 On", "Band 7 On", "Band 8 On"};
// clang-format on

struct Band {
    Kind kind;
    float initialHz = 100.0f;
    float initialWidth = 0.7f;
};

std::wstring percentText(float value) { return formatWide(L"%1.1f%%", 100.0f * value); }

template <std::size_t Count>
constexpr auto bandControls(const Band (&bands)[Count], ParamText levelText) {
    std::array<ParamRow, 2 + 4 * Count> rows{};
    rows[0] = stageKnob("Mix", 1.0f, percentText);
    rows[1] = stageCentred("Level", levelText);
    for (std::size_t i = 0; i < Count; ++i) {
        const auto knob = [i](const char* label, float initial, ParamText shown) {
            return stageKnob(label, initial).inCard(kCard[i]).shownAs(shown);
        };
        rows[4 * i + 2] =
            knob(kGain[i], 0.0f, text::plainDecibels).linearSpan(-15, 15).as(Control::CentredKnob);
        rows[4 * i + 3] = knob(kFreq[i], bands[i].initialHz, text::plainHertz).logSpan(20, 20000);
        rows[4 * i + 4] =
            knob(kWidth[i], bands[i].initialWidth, text::plainNumber).logSpan(0.1f, 10);
        rows[4 * i + 5] = stageSwitch(kOn[i], 0.0f).headOfCard(kCard[i]);
    }
    return rows;
}

template <std::size_t Count>
constexpr auto bandStages(const Band (&bands)[Count], float (*levelGain)(float), float highestHz) {
    std::array<Stage, Count + 3> stages{};
    stages[0] = keepDry();
    for (std::size_t i = 0; i < Count; ++i) {
        const bool isShelf = bands[i].kind == Kind::LowShelf || bands[i].kind == Kind::HighShelf;
        stages[i + 1] =
            make(bands[i].kind, stored(kGain[i], -60.0f, 60.0f), stored(kFreq[i], 1.0f, highestHz),
                 stored(kWidth[i], 0.1f, isShelf ? 14.0f : 1000.0f))
                .when(kOn[i], exactlyOne);
    }
    stages[Count + 1] = mix(range("Mix", 0, 1), range("Mix", 1, 0));
    stages[Count + 2] = gain(map("Level", levelGain));
    return stages;
}

float wideLevel(float knob) { return dbToGain(30.0f * knob - 15.0f); }
float narrowLevel(float knob) { return dbToGain(12.0f * knob - 6.0f); }

// clang-format off
constexpr Band kEight[] = {{Kind::LowShelf}, {Kind::Peak}, {Kind::Peak}, {Kind::Peak}, {Kind::Peak}, {Kind::Peak}, {Kind::Peak}, {Kind::HighShelf}};
constexpr Band kFive[] = {{Kind::LowShelf}, {Kind::Peak}, {Kind::Peak}, {Kind::Peak}, {Kind::HighShelf}};
constexpr Band kPedal[] = {
    {Kind::HighPass, 50, 0.7f}, {Kind::Peak, 100, 1}, {Kind::Peak, 200, 1}, {Kind::Peak, 400, 1},
    {Kind::Peak, 1000, 1}, {Kind::Peak, 2000, 1}, {Kind::Peak, 5000, 1}, {Kind::LowPass, 10000, 0.7f},
};
constexpr auto kEightControls = bandControls(kEight, text::decibels<-15, 15>);
constexpr auto kFiveControls =  bandControls(kFive,  text::decibels<-6, 6>);
constexpr auto kPedalControls = bandControls(kPedal, text::decibels<-6, 6>);
constexpr auto kEightStages = bandStages(kEight, wideLevel, 20000);
constexpr auto kFiveStages =  bandStages(kFive, narrowLevel, 48000);
constexpr auto kPedalStages = bandStages(kPedal, narrowLevel, 48000);

constexpr ParamRow fader(const char* label) {
    return {.label = label, .initial = 0.5f, .control = Control::Fader, .text = text::decibels<-15, 15>};
}
constexpr ParamRow kFixedControls[] = {
    fader("100"), fader("200"), fader("400"), fader("800"), fader("1.6k"), fader("2k"), fader("4k"), fader("6.4k"),
    stageCentred("Level", text::decibels<-15, 15>),
};
constexpr Stage kFixed[] = {
    peak(range("100", -15, 15), 100, 0.7),
    peak(range("200", -15, 15), 200, 0.7),
    peak(range("400", -15, 15), 400, 0.7),
    peak(range("800", -15, 15), 800, 0.7),
    peak(range("1.6k", -15, 15), 1600, 0.7),
    peak(range("2k", -15, 15), 2000, 0.7),
    peak(range("4k", -15, 15), 4000, 0.7),
    peak(range("6.4k", -15, 15), 6400, 0.7),
    gain(map("Level", wideLevel)),
};

}  // namespace

constexpr BuilderDesign olvexPeaveyEQ =  {kFixedControls, kFixed};
constexpr BuilderDesign olvexEQ =        {kEightControls, kEightStages};
constexpr BuilderDesign olvexEQ5 =       {kFiveControls,  kFiveStages};
constexpr BuilderDesign fxOlvexDistGEQ = {kPedalControls, kPedalStages};
