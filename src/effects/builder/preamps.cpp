/*
 * Describes four preamps as data: each has a table of controls, a chain of stages, and a function
 * that turns control values into levels for two triodes. The chains find controls by label, but
 * the functions index the value span by position, so the order of rows in a table must match the
 * indices used beside it. The triodes stand between up() and down(), and filter frequencies in
 * that stretch are divided by the oversampling factor. The designs at the end join each table to
 * its chain.
 */
#include "dsp/KnobTaper.h"
#include "effects/builder/preampParts.h"

// From clean to blues, and one that can be anything.
using namespace stage;
// clang-format off

namespace {

constexpr bool notZero(float value) { return value != 0.0f; }
// Centred on 0 dB: where turned() gives 0 the result is -6, at 0.5 it is 0, and at 1 it is 6.
constexpr float drive(float knob) { return 12.0f * turned(knob) - 6.0f; }

// The one that can be anything

enum General { PreLow = 1, Point = 8, Bright, Tube1 = 11, Tube2, Gain, Count, Drive, LowCut, HighCut };

PreampSettings general(std::span<const float> v) {
    const TubeCount& count = kTubeCounts[tubeCountAt(v[Count])];
    // The drive is added to the input of both triodes and not taken back in secondOutDb, so 6 dB
    // of drive raises each input by 6 dB.
    const float driveDb = drive(v[Drive]);
    return {triodeAt(v[Tube1]), triodeAt(v[Tube2]), count.firstInDb + driveDb, count.secondInDb + driveDb, count.secondOutDb, v[Point]};
}
// Takes the whole span because the reach of the knob depends on Tube 2. A trim of 245 Hz with
// turned() at 0.5 gives 127.5 Hz; the added 5 keeps the cutoff above zero when the knob is at its
// start.
float lowCutHz(std::span<const float> v) {
    return kTriodeTrims[triodeAt(v[Tube2])].lowCutHz * turned(v[LowCut]) + 5.0f;
}
// The same cutoff serves two filters. The one before up() uses a factor of 1, the one inside the
// oversampled stretch a factor of 2, so 150 Hz is passed there as 75.
template <int factor>
bool lowCut(std::span<const float> v, StageNumbers& numbers) {
    numbers = {lowCutHz(v) / factor};
    return true;
}
float highCutHz(float knob) {
    constexpr int kEarly = 5;
    // Runs downwards: a taper gain of 0 leaves 15250 Hz and a gain of 1 brings it to 1250 Hz.
    return 15250.0f - 14000.0f * KnobTaper::gainAt(kEarly, knob);
}
// For the filter only. The label uses highCutHz directly, so players see the undivided frequency.
float highCut(float knob) { return highCutHz(knob) / kOver; }

// The comparison is made in double, where 0.4f is slightly above 0.4, so a stored 0.4f already
// counts as bright.
constexpr bool isBright(float value) { return value > 0.4; }

std::wstring thousandths(float value) { return formatWide(L"%1.3f", value); }
std::wstring highCutText(float value) { return formatWide(L"High Cutoff: %1.1fHz", highCutHz(value)); }
// A text function for one control sees only that control's value, but the low cutoff also needs
// Tube 2, so its text is made here from the whole span. Other controls get an empty string.
std::wstring generalText(std::span<const float> v, int control) {
    return control == LowCut ? formatWide(L"Low Cutoff: %1.1fHz", lowCutHz(v)) : L"";
}

constexpr ParamRow filterSwitch(const char* label) { return switchRow(label, 0, text::either<text::kFilter>); }
constexpr ParamRow bandRow(const char* label) { return centredRow(label, text::fineDecibels<-15, 15>); }

// The rows must keep the places that the General enum names: Bias is row 8, Tube 1 row 11 and High
// Cut row 17. The spare rows hold places 6, 7 and 10, so removing one would shift every later
// index.
constexpr ParamRow kGeneralControls[] = {
    filterSwitch("Pre Low On"),  bandRow("Pre Low"),
    filterSwitch("Pre Mid On"),  bandRow("Pre Mid"),
    filterSwitch("Pre High On"), bandRow("Pre High"),
    spareRow(0), spareRow(0),
    centredRow("Bias"),
    switchRow("Bright", 0, text::either<text::kBright>),
    spareRow(0, thousandths),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    knobRow("Gain", 0.5f, text::fromOne),
    knobRow("Tubes", 0, tubeCountText),
    centredRow("Drive"),
    knobRow("Low Cut", 0.5f),
    knobRow("High Cut", 0.5f, highCutText),
    filterSwitch("Low On"),  bandRow("Low"),
    filterSwitch("Mid On"),  bandRow("Mid"),
    filterSwitch("High On"), bandRow("High"),
};
// The zeros in dcBlock(0) are placeholders that lowCut fills in. The two equal low passes run in
// series, which makes the slope steeper than one would. The Bright shelf is never flat: it lifts
// by 3.5 dB or cuts by as much.
constexpr Stage kGeneral[] = {
    lowShelf(range("Pre Low", -15, 15), 150, 4).when("Pre Low On", notZero),
    peak(range("Pre Mid", -15, 15), 350, 1).when("Pre Mid On", notZero),
    highShelf(range("Pre High", -15, 15), 3500, 2).when("Pre High On", notZero),
    knob("Gain", &kPreampKnob),
    highShelf(pick("Bright", isBright, 3.5, -3.5), 3184, 2),
    dcBlock(0).by(lowCut<1>),
    up(), antiAlias(),
    tube().by(firstTriode<general>),
    dcBlock(0).by(lowCut<2>),
    lowPass(map("High Cut", highCut), 0.7),
    lowPass(map("High Cut", highCut), 0.7),
    tube().by(secondTriode<general>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4).when("Low On", notZero),
    peak(range("Mid", -15, 15), 700, 1).when("Mid On", notZero),
    highShelf(range("High", -15, 15), 3500, 2).when("High On", notZero),
};

// Clean, with a choice of two colours

PreampSettings glassy(std::span<const float> v) {
    // Exactly 0.5, which is also the initial value, takes row 1; only a higher value takes row 0.
    const TubeCount& count = kTubeCounts[v[5] > 0.5f ? 0 : 1];
    // Level trades input for output. With turned() at 0 the first triode gets 3 dB more and the
    // output nothing; at 1 the input loses 9 dB while the output gains 7, so the sound gets
    // cleaner without dropping as far.
    return {triodeAt(v[2]), triodeAt(v[3]), count.firstInDb + 12.0f * (1.0f - turned(v[6])) - 9.0f, count.secondInDb, count.secondOutDb + 7.0f * turned(v[6]), v[8]};
}
/// The second triode, in the control given, sets the low cut.
template <int control, int factor>
bool triodeLowCut(std::span<const float> v, StageNumbers& numbers) {
    // Works like a low-cut knob fixed at its middle: a trim of 245 Hz gives 127.5 Hz before up(),
    // and 63.75 with a factor of 2 behind it.
    numbers = {(0.5f * kTriodeTrims[triodeAt(v[control])].lowCutHz + 5.0f) / factor};
    return true;
}
std::wstring fromOneToTen(float value) { return formatWide(L"%1.1f", 9.0f * value + 1.0f); }
constexpr text::TwoTexts kOneOrTwo = {L"Tube Stage: 1", L"Tube Stage: 2"};

// The spare row fills place 7, which keeps Bias at the v[8] that glassy() reads.
constexpr ParamRow kGlassyControls[] = {
    switchRow("Bright", 0.5f, text::either<text::kBright>),
    knobRow("Sparkle", 0.5f, text::fineDecibels<0, 8>),
    triodeRow("Tube 1", 0.5f), triodeRow("Tube 2", 0.5f),
    knobRow("Gain", 0.5f, fromOneToTen),
    switchRow("Tubes", 0.5f, text::either<kOneOrTwo>),
    knobRow("Level", 0.5f, fromOneToTen),
    spareRow(0.5f),
    centredRow("Bias"),
    bandRow("Low"), bandRow("High"),
};
// Bright acts twice: it lets the Sparkle shelf in, and it turns the 3184 Hz shelf from a cut into
// a lift. With Bright off, Sparkle has no effect.
constexpr Stage kGlassy[] = {
    highShelf(range("Sparkle", 0, 8), 3500, 2).when("Bright"),
    knob("Gain", &kPreampKnob),
    highShelf(pick("Bright", aboveHalf, 3.5, -3.5), 3184, 2),
    dcBlock(0).by(triodeLowCut<3, 1>),
    up(), antiAlias(),
    tube().by(firstTriode<glassy>),
    dcBlock(0).by(triodeLowCut<3, 2>),
    tube().by(secondTriode<glassy>),
    antiAlias(), down(),
    dcBlock(30),
    lowShelf(range("Low", -15, 15), 150, 4),
    highShelf(range("High", -15, 15), 3500, 4),
};

// Blues: the capacitor between the tubes decides how fat it is

PreampSettings blues(std::span<const float> v) {
    // Only rows 1 and 2 of the shared table are used, so the switch moves between two middle
    // settings and never reaches the first row.
    const TubeCount& count = kTubeCounts[v[7] < 0.5f ? 1 : 2];
    const float driveDb = drive(v[8]);
    return {triodeAt(v[1]), triodeAt(v[2]), count.firstInDb + driveDb, count.secondInDb + driveDb, count.secondOutDb, v[3]};
}
// One low shelf and one high shelf stand for each capacitor; the frequency of the high shelf is
// the same for all and is set in the chain.
struct Capacitor { const wchar_t* name; float lowDb, lowHz, highDb; };
// From the first entry to the last the lows rise from -6 to 3 dB while the highs fall from 3 to
// -6, so the sound grows fatter step by step.
constexpr Capacitor kCapacitors[] = {
    {L"500pf", -6, 300, 3}, {L"0.022uf", -3, 100, 0}, {L"0.047uf", 0, 100, -3}, {L"0.1uf", 3, 300, -6},
};
// The search stops at index 3 whether or not that code matches, so a value that is no code gives
// the last capacitor and the index stays inside the table.
const Capacitor& capacitorAt(float value) {
    int index = 0;
    while (index < 3 && !isCode(value, index)) ++index;
    return kCapacitors[index];
}
float capacitorLowDb(float value) { return capacitorAt(value).lowDb; }
// Divided because this shelf runs inside the oversampled stretch: the table's 300 Hz reaches the
// stage as 300 / kOver.
float capacitorLowHz(float value) { return capacitorAt(value).lowHz / kOver; }
float capacitorHighDb(float value) { return capacitorAt(value).highDb; }
std::wstring capacitorText(float value) { return capacitorAt(value).name; }
// Boost changes only the range of the Treble knob, to 15 dB from 6. With turned() at 0 the shelf
// is therefore flat in either position.
bool treble(std::span<const float> v, StageNumbers& numbers) {
    numbers = {turned(v[6]) * (v[5] >= 0.5f ? 15.0f : 6.0f), 1000.0f, 0.7f};
    return true;
}
std::wstring boostText(float value) { return value >= 0.5f ? L"Boost" : L"Normal"; }
std::wstring bluesCountText(float value) { return value < 0.5f ? L"Tube Stage: 1" : L"Tube Stage: 2"; }
std::wstring onFromHalf(float value) { return value >= 0.5f ? L"On" : L"Off"; }
constexpr auto kCapacitorCodes = makeCodes<4>();

constexpr ParamRow kBluesControls[] = {
    knobRow("Gain", 0.5f, text::fromOne),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    centredRow("Bias"),
    listRow("Capacitor", 0, capacitorText, kCapacitorCodes),
    switchRow("Boost", 0, boostText),
    knobRow("Treble", 0, text::fromOne),
    switchRow("Tubes", 0, bluesCountText),
    centredRow("Drive"),
    centredRow("Low", text::fromOne), centredRow("High", text::fromOne),
    switchRow("Fat", 0, onFromHalf),
};
// The zeros of the first high shelf are replaced by treble(). Fat adds its peak and its shelf
// together, both under the same condition, so they must be switched alike.
constexpr Stage kBlues[] = {
    knob("Gain", &kPreampKnob),
    highShelf(0, 0, 0).by(treble),
    dcBlock(0).by(triodeLowCut<2, 1>),
    up(), antiAlias(),
    tube().by(firstTriode<blues>),
    dcBlock(0).by(triodeLowCut<2, 2>),
    lowShelf(map("Capacitor", capacitorLowDb), map("Capacitor", capacitorLowHz), 0.7),
    highShelf(map("Capacitor", capacitorHighDb), 1200 / kOver, 0.7),
    tube().by(secondTriode<blues>),
    antiAlias(), down(),
    dcBlock(30),
    peak(range("High", -8, 8), 2750, 0.7),
    peak(range("Low", -8, 8), 135, 0.7),
    peak(3.5, 150, 0.7).when("Fat", fromHalf),
    highShelf(4, 2500, 2.5).when("Fat", fromHalf),
};

// Bass, with the clean sound beside it

constexpr TubeCount kBassCounts[] = {{-15, -6, 24}, {-9, -6, 16}, {-3, -3, 10}, {0, 0, 8}};
// Codes lie 0.001 apart and the added 0.5 rounds to the nearest: 0.002 becomes 2.5 and then index
// 2. Values outside the list are clamped to an end, so 0.7 gives the last row.
int bassCountAt(float value) { return std::clamp(toInt(1000.0 * value + 0.5), 0, 3); }
std::wstring bassCountText(float value) { return formatWide(L"Tube Stage: %d", bassCountAt(value) + 1); }
PreampSettings bass(std::span<const float> v) {
    const TubeCount& count = kBassCounts[bassCountAt(v[6])];
    // Runs from -3 to 9 dB as turned() goes from 0 to 1, which is 3 dB above the range of drive().
    const float driveDb = 12.0f * turned(v[9]) - 3.0f;
    return {triodeAt(v[4]), triodeAt(v[5]), count.firstInDb + driveDb, count.secondInDb + driveDb, count.secondOutDb, v[10]};
}
constexpr auto kBassCodes = makeCodes<4>();

constexpr ParamRow kBassControls[] = {
    bandRow("Bass"), bandRow("Low Mid"), bandRow("High Mid"), bandRow("Treble"),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    listRow("Tubes", 0, bassCountText, kBassCodes),
    switchRow("Bright", 0, text::either<text::kBright>),
    knobRow("Gain", 0.5f), centredRow("Drive"), centredRow("Bias"), knobRow("Clean", 0),
};
// keepDry() has to come first: the clean sound is then taken before the tone controls, the gain
// and the tubes, and mix() brings it back at the very end.
constexpr Stage kBass[] = {
    keepDry(),
    lowShelf(range("Bass", -15, 15), 100, 2),
    peak(range("Low Mid", -15, 15), 400, 0.7),
    peak(range("High Mid", -15, 15), 800, 0.7),
    highShelf(range("Treble", -15, 15), 3500, 2),
    knob("Gain", &kPreampKnob),
    peak(6, 925, 1).when("Bright"),
    dcBlock(30),
    up(), antiAlias(),
    tube().by(firstTriode<bass>),
    dcBlock(30 / kOver),
    tube().by(secondTriode<bass>),
    antiAlias(), down(),
    dcBlock(30),
    mix(1, "Clean"),
};

// The labels must match the triode rows of the control tables; all four designs share this list.
constexpr std::array<CodedList, 2> kTriodes = {{{"Tube 1", isTriodeCode}, {"Tube 2", isTriodeCode}}};

}  // namespace

// The only design with a text function for the whole span, since its low cutoff is read from two
// controls.
constexpr BuilderDesign olvexPreamp =       {kGeneralControls, kGeneral, kTriodes, generalText};
constexpr BuilderDesign olvexPreampGlassy = {kGlassyControls,  kGlassy,  kTriodes};
constexpr BuilderDesign olvexPreampBlues =  {kBluesControls,   kBlues,   kTriodes};
constexpr BuilderDesign olvexPreampBass =   {kBassControls,    kBass,    kTriodes};
