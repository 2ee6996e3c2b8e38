/*
 * Sends the signal through a gain knob, a treble shelf and two triodes, with a pair of shelves
 * between the triodes that stands for the chosen capacitor. blues() works out the triode levels
 * from several controls, and capacitorAt() is the one lookup behind the capacitor's shelves and
 * its label, so sound and text agree.
 */
#include "effects/builder/preamps/preampParts.h"

// Blues: the capacitor between the tubes decides how fat it is.
using namespace stage;
// clang-format off

namespace {

// Places of rows in kBluesControls; Boost starts again at 5 because place 4, the capacitor, is
// read by label.
enum { Tube1 = 1, Tube2, Bias, Boost = 5, Treble, Tubes, Drive };

PreampSettings blues(std::span<const float> v) {
    // The switch picks row 1, with -3 dB at both inputs, or row 2, with 6 dB. Row 0 is not used,
    // so the numbers shown to players are not those of tubeCountText().
    const TubeCount& count = kTubeCounts[v[Tubes] < 0.5f ? 1 : 2];
    return driven(v[Tube1], v[Tube2], count, driveDb(v[Drive]), v[Bias]);
}
struct Capacitor { const wchar_t* name; float lowDb, lowHz, highDb; };
// Lows and highs move against each other, from -6 and 3 dB in the first entry to 3 and -6 in the
// last.
constexpr Capacitor kCapacitors[] = {
    {L"500pf", -6, 300, 3}, {L"0.022uf", -3, 100, 0}, {L"0.047uf", 0, 100, -3}, {L"0.1uf", 3, 300, -6},
};
// A value that matches none of the first three codes ends at index 3, so the lookup cannot leave
// the table.
const Capacitor& capacitorAt(float value) {
    int index = 0;
    while (index < 3 && !isCode(value, index)) ++index;
    return kCapacitors[index];
}
float capacitorLowDb(float value) { return capacitorAt(value).lowDb; }
float capacitorLowHz(float value) { return capacitorAt(value).lowHz; }
float capacitorHighDb(float value) { return capacitorAt(value).highDb; }
std::wstring capacitorText(float value) { return capacitorAt(value).name; }
bool treble(std::span<const float> v, StageNumbers& numbers) {
    // Boost widens the knob's range from 6 to 15 dB; with turned() at 0.5 that is 3 or 7.5 dB.
    numbers = {turned(v[Treble]) * (v[Boost] >= 0.5f ? 15.0f : 6.0f), 1000.0f, 0.7f};
    return true;
}
std::wstring boostText(float value) { return value >= 0.5f ? L"Boost" : L"Normal"; }
std::wstring bluesCountText(float value) { return value < 0.5f ? L"Tube Stage: 1" : L"Tube Stage: 2"; }
std::wstring onFromHalf(float value) { return value >= 0.5f ? L"On" : L"Off"; }
constexpr auto kCapacitorCodes = makeCodes<4>();

constexpr ParamRow kBluesControls[] = {
    stageKnob("Gain", 0.5f, text::fromOne),
    triodeRow("Tube 1", 0), triodeRow("Tube 2", 0),
    stageCentred("Bias"),
    stageList("Capacitor", 0, capacitorText, kCapacitorCodes),
    stageSwitch("Boost", 0, boostText),
    stageKnob("Treble", 0, text::fromOne),
    stageSwitch("Tubes", 0, bluesCountText).withNames(),
    stageCentred("Drive"),
    stageCentred("Low", text::fromOne), stageCentred("High", text::fromOne),
    stageSwitch("Fat", 0, onFromHalf),
};
// treble() and triodeLowCut supply the numbers for the stages written with zeros. The capacitor's
// shelves must stay between the triodes, where they decide how much bass and treble drives the
// second one.
constexpr Stage kBlues[] = {
    knob("Gain", &kPreampKnob),
    highShelf(0, 0, 0).by(treble),
    dcBlock(0).by(triodeLowCut<Tube2>),
    up(), antiAlias(),
    tube(firstTriode<blues>),
    dcBlock(0).by(triodeLowCut<Tube2>),
    lowShelf(map("Capacitor", capacitorLowDb), map("Capacitor", capacitorLowHz), 0.7),
    highShelf(map("Capacitor", capacitorHighDb), 1200, 0.7),
    tube(secondTriode<blues>),
    antiAlias(), down(),
    dcBlock(30),
    peak(range("High", -8, 8), 2750, 0.7),
    peak(range("Low", -8, 8), 135, 0.7),
    peak(3.5, 150, 0.7).when("Fat", fromHalf),
    highShelf(4, 2500, 2.5).when("Fat", fromHalf),
};

}  // namespace

constexpr BuilderDesign olvexPreampBlues = {kBluesControls, kBlues, kTriodes};
