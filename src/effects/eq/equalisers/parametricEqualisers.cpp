// Equalisers whose bells can be placed.

#include "dsp/math/gain.h"
#include "effects/eq/equalisers/bandEqualisers.h"
#include "effects/eq/equalisers/bandRows.h"
#include "effects/frame/knobLaws.h"

using namespace stage;

namespace {

// The middle of the knob gives 0 dB and its ends -18 and +18 dB: 0.75 becomes 36 * 0.75 - 18 = 9
// dB, a gain of about 2.8. Both volume rows below show kEighteen, so the span here and that text
// have to change together.
float volume(float knob) { return dbToGain(36.0f * knob - 18.0f); }

// clang-format off

// Shelves at the ends and two bells between, for acoustic guitars and with wider ranges

constexpr ParamText kTwelve = text::decibels<-12, 12>, kEighteen = text::decibels<-18, 18>;

constexpr ParamRow kAcousticControls[] = {
    centre("Bass",     kTwelve, kTwelve),
    centre("Low Mid",  kTwelve, kTwelve),
    {"Low Freq",  0.5f, Control::Knob, text::wholeHertz<100, 500>, text::wholeHertz<100, 500>},
    centre("High Mid", kTwelve, kTwelve),
    {"High Freq", 0.5f, Control::Knob, text::wholeHertz<500, 2800>, text::wholeHertz<500, 2800>},
    centre("Treble",   kTwelve, kTwelve),
    centre("Volume",   kEighteen, kEighteen),
};
// Stages refer to knobs by label, so a renamed row needs the same name here. The limits in range()
// repeat those of the row's text; if one changes alone, the display no longer tells what the
// filter does.
constexpr Stage kAcoustic[] = {
    lowShelf(range("Bass", -12, 12), 90, 4),
    peak(range("Low Mid", -12, 12), range("Low Freq", 100, 500), 0.7),
    peak(range("High Mid", -12, 12), range("High Freq", 500, 2800), 0.7),
    highShelf(range("Treble", -12, 12), 3000, 4),
    gain(map("Volume", volume)),
};

constexpr ParamRow kWideControls[] = {
    centre("Bass",     kEighteen),
    centre("Low Mid",  kEighteen),
    {"Low Freq",  0.5f, Control::Knob, text::wholeHertz<100, 1600>},
    centre("High Mid", kEighteen),
    {"High Freq", 0.5f, Control::Knob, text::wholeHertz<500, 8000>},
    centre("Treble",   kEighteen),
    centre("Volume",   kEighteen),
};
// The bells overlap from 500 to 1600 Hz. Placed on the same frequency at full boost, they add up
// to 36 dB there, shelves and volume not counted.
constexpr Stage kWide[] = {
    lowShelf(range("Bass", -18, 18), 135, 4),
    peak(range("Low Mid", -18, 18), range("Low Freq", 100, 1600), 0.7),
    peak(range("High Mid", -18, 18), range("High Freq", 500, 8000), 0.7),
    highShelf(range("Treble", -18, 18), 6500, 4),
    gain(map("Volume", volume)),
};

// Three bells whose gain also depends on their width

struct Bell {
    // An index into kThreeBellControls, where the switch is row 0 and the bells begin at 1, 4 and
    // 7. A row inserted before a bell shifts its number.
    int gainControl;  // width and frequency follow it
    float lowestHz, middleHz, highestHz;
    float lowestQ, highestQ;
    // Each line is {start, slope}. Those of the low bell meet near 0.708 at half width, as 1 -
    // 0.583 * 0.5 and as 0.083 + 1.25 * 0.5, so the gain hardly steps where the lines change.
    float boost[2][2];  // a line over the width knob, for its lower and its upper half
};
constexpr Bell kLowBell =  {1, 20,   100,   300,   0.6f, 1.4f, {{1.0f, -0.583f}, {0.083f, 1.25f}}};
constexpr Bell kMidBell =  {4, 200,  1000,  3000,  0.6f, 1.4f, {{0.833f, -0.5f}, {0.0f, 1.167f}}};
constexpr Bell kHighBell = {7, 2000, 10000, 20000, 0.5f, 0.9f, {{0.833f, -0.5f}, {0.0f, 1.167f}}};
constexpr float kCut[2][2] = {{1.0f, -0.666f}, {0.334f, 0.666f}};
// clang-format on

float hzOf(const Bell& bell, float value) {
    // The middle of the knob is middleHz, with a straight line to either side. The low bell at
    // 0.25 has way 0.5 and stands at 60 Hz; at 0.75 it has way 1.5 and stands at 200 Hz.
    const float way = 2.0f * turned(value);
    return way <= 1.0f ? std::lerp(bell.lowestHz, bell.middleHz, way)
                       : std::lerp(bell.middleHz, bell.highestHz, way - 1.0f);
}

template <const Bell& bell>
bool bellRule(std::span<const float> values, StageNumbers& numbers) {
    const float gain = turned(values[bell.gainControl]);
    const float width = turned(values[bell.gainControl + 1]);
    // At gain 0.5 the decibels below are zero with either table, so going from cut to boost makes
    // no jump.
    const auto& [start, slope] = (gain > 0.5f ? bell.boost : kCut)[width > 0.5f];
    // Decibels, hertz and Q, in the order in which peak() takes them. The low bell at full gain
    // gets 12 * 1.333 = 16 dB at width 1, but about 8.5 dB at width 0.5.
    numbers = {(24.0f * gain - 12.0f) * (start + slope * width),
               hzOf(bell, values[bell.gainControl + 2]),
               std::lerp(bell.lowestQ, bell.highestQ, width)};
    return true;
}

template <const Bell& bell>
std::wstring bellText(float value) {
    // The law is the one bellRule uses, so display and filter agree.
    const float hz = hzOf(bell, value);
    return hz < 1000.0f ? formatWide(L"%1.0fHz", hz) : formatWide(L"%1.1fkHz", hz / 1000.0f);
}
std::wstring highPassText(float value) {
    return value > 0.5f ? L"High Pass: On" : L"High Pass: Off";
}

// clang-format off
constexpr ParamRow kThreeBellControls[] = {
    {"High Pass", 0.0f, Control::Switch, highPassText},
    centre("Low Gain", text::signedDecibels<12>, kTwelve).inCard("Low"),
    ParamRow{"Low Q",     0.5f}.inCard("Low"),
    ParamRow{"Low Freq",  0.5f, Control::Knob, bellText<kLowBell>}.inCard("Low"),
    centre("Mid Gain", text::signedDecibels<12>, kTwelve).inCard("Mid"),
    ParamRow{"Mid Q",     0.5f}.inCard("Mid"),
    ParamRow{"Mid Freq",  0.5f, Control::Knob, bellText<kMidBell>}.inCard("Mid"),
    centre("High Gain", text::signedDecibels<12>, kTwelve).inCard("High"),
    ParamRow{"High Q",    0.5f}.inCard("High"),
    ParamRow{"High Freq", 0.5f, Control::Knob, bellText<kHighBell>}.inCard("High"),
};
constexpr Stage kHighPass[] = {highPass(80, 1)};
// The two weights are swapped between the paths, so the sound goes either round the filter or
// through it.
constexpr Stage kSwitchedHighPass[] = {
    path(pick("High Pass", aboveHalf, 0, 1)),
    path(pick("High Pass", aboveHalf, 1, 0), kHighPass),
};
// bellRule supplies the three numbers that are left empty here.
constexpr Stage kThreeBells[] = {
    paths(kSwitchedHighPass),
    peak({}, {}, {}).by(bellRule<kLowBell>),
    peak({}, {}, {}).by(bellRule<kMidBell>),
    peak({}, {}, {}).by(bellRule<kHighBell>),
};

}  // namespace

constexpr CircuitDesign fxAcousticEQVantle = {kAcousticControls,  kAcoustic};
constexpr CircuitDesign fxPQ4Brannt =        {kWideControls,      kWide};
constexpr CircuitDesign fxPresonusEQ3B =     {kThreeBellControls, kThreeBells};
