/*
 * Describes the touch-controlled filters and lists them for the registry. Each has a table of
 * controls and a function that turns the knobs, in the order of that table, into EnvelopeSettings;
 * an EnvelopeDesign joins the two. The three guitar designs go through guitarSweep(), while the
 * bass computes its own sweep. Moving a row therefore means changing the knob indices in its
 * function as well.
 */
#include "dsp/math/gain.h"
#include "dsp/math/toInt.h"
#include "effects/eq/wahs/EnvelopeFilter.h"
#include "effects/families.h"
#include "effects/frame/rows.h"

namespace {

using Knobs = EnvelopeDesign::Knobs;
using Response = EnvelopeSettings::Response;

// The pedals for guitars share their modes. The mixed one adds the dry sound to the band-pass.

enum Mode { LowPass, BandPass, HighPass, Mixed };
// One code per mode, in the order of Mode, each within the bounds of modeOf(). Their midpoints
// wouldn't fit those bounds: 0.55 and 1.0 meet at 0.775, but the mode changes at 0.65. That is why
// the stops are a separate list.
constexpr float kModeCodes[] = {0.0f, 0.4f, 0.55f, 1.0f};
/// A list shows the stop that is nearest to its value, so the modes must meet midway between them.
constexpr float kModeStops[] = {0.3f, 0.4f, 0.5f, 0.8f};

Mode modeOf(float value) {
    return value < 0.35f ? LowPass : value < 0.45f ? BandPass : value < 0.65f ? HighPass : Mixed;
}

// The lower frequency comes first; guitarSweep() relies on this for the sign of the sweep.
struct Range {
    float lowHz, highHz;
};

// The sweep is signed and starts from the resting frequency, so rest plus sweep is the far end.
// With 100 to 1200 Hz, a direction of 0.4 rests at 100 and sweeps by +1100; 0.6 rests at 1200 and
// sweeps by -1100.
EnvelopeSettings guitarSweep(float mode, float direction, Range range, float q, float detectorDb) {
    // Indexed by Mode, so the order must match. Mixed has the same response as BandPass and
    // differs only in its half share of dry sound.
    constexpr Response kResponses[] = {Response::LowPass, Response::Peak, Response::HighPass,
                                       Response::Peak};
    const bool rises = direction < 0.5f;
    const float dry = modeOf(mode) == Mixed ? 0.5f : 0.0f;
    return {.response = kResponses[modeOf(mode)],
            .q = q,
            .detectorGain = dbToGain(detectorDb),
            .restHz = rises ? range.lowHz : range.highHz,
            .sweepHz = (rises ? 1.0f : -1.0f) * (range.highHz - range.lowHz),
            .wet = 1.0f - dry,
            .dry = dry};
}

std::wstring modeText(float value) {
    // In the order of Mode, which indexes it.
    constexpr const wchar_t* kNames[] = {L"LP", L"BP", L"HP", L"N"};
    return kNames[modeOf(value)];
}
// Splits at 0.5 just as guitarSweep() does, so the label agrees with the sweep.
std::wstring directionText(float value) { return value < 0.5f ? L"UP" : L"DOWN"; }

// clang-format off

EnvelopeSettings funkSweep(const Knobs& knobs, bool isHigh) {
    return guitarSweep(knobs[0], knobs[4], isHigh ? Range{200, 3000} : Range{100, 1200},
                       6.0f * knobs[1] + 2.0f, 20.0f * knobs[2] - 12.0f);
}

std::wstring highFirstText(float value) { return value < 0.5f ? L"HIGH" : L"LOW"; }
constexpr ParamRow kOldFunkControls[] = {
    {.label = "Mode", .initial = 0.3f, .control = Control::List, .text = modeText, .stops = kModeStops},
    {"Peak",        0.5f},
    {"Sensitivity", 0.5f},
    ParamRow{"Range",       0.4f, Control::Switch, highFirstText}.withNames(),
    ParamRow{"Sweep",       0.4f, Control::Switch, directionText}.withNames(),
};
// Here the low side of the switch is the high range, so the initial 0.4 selects 200 to 3000 Hz.
EnvelopeSettings oldFunk(const Knobs& knobs) { return funkSweep(knobs, knobs[3] < 0.5f); }

std::wstring lowFirstText(float value) { return value < 0.5f ? L"LOW" : L"HIGH"; }
constexpr ParamRow kFunkControls[] = {
    {"Mode",        0.3f, Control::List, modeText, modeText, 1, kModeCodes, kModeStops},
    {"Peak",        0.5f},
    {"Sensitivity", 0.5f},
    switchRow("Range", 0.6f, lowFirstText).withNames(),
    switchRow("Sweep", 0.4f, directionText).withNames(),
};
// The switch is the other way round than in oldFunk(), yet its initial 0.6 also selects the high
// range.
EnvelopeSettings funk(const Knobs& knobs) { return funkSweep(knobs, knobs[3] > 0.5f); }

// Renames the last mode only; the other three keep their labels from modeText().
std::wstring mixModeText(float value) { return modeOf(value) == Mixed ? L"MIX" : modeText(value); }
std::wstring shortRangeText(float value) { return value < 0.5f ? L"HI" : L"LO"; }
constexpr ParamRow kQuackControls[] = {
    {.label = "Mode", .initial = 0.9f, .control = Control::List, .text = mixModeText, .stops = kModeStops},
    ParamRow{"Sweep",       0.4f, Control::Switch, directionText}.withNames(),
    ParamRow{"Range",       0.4f, Control::Switch, shortRangeText}.withNames(),
    {"Peak",        0.5f},
    {"Sensitivity", 0.5f},
    {"Spare",       0.4f, Control::Hidden},
};
// This table has Sweep and Range ahead of Peak and Sensitivity, so the indices differ from
// funkSweep(). Peak gives a q from 0.7 to 8, and Sensitivity -12 to +18 dB, which is +3 dB at 0.5.
EnvelopeSettings quack(const Knobs& knobs) {
    return guitarSweep(knobs[0], knobs[1], knobs[2] < 0.5f ? Range{400, 2200} : Range{300, 1400},
                       7.3f * knobs[3] + 0.7f, 30.0f * knobs[4] - 12.0f);
}

// The pedal for basses stores its switches in tenths.

int tenthOf(float value) { return codeIndex(value, 10.0f); }
// A switch stores 0.4 for its first side and 0.6 for its second, which tenthOf() makes 4 and 6.
bool isFirst(float value) { return tenthOf(value) == 4; }
bool isSecond(float value) { return tenthOf(value) == 6; }

std::wstring bassModeText(float value) {
    const int mode = tenthOf(value);
    return mode == 3 ? L"LP" : mode == 4 ? L"BP" : mode == 6 ? L"HP" : L"MIX";
}
std::wstring bassDirectionText(float value) { return isFirst(value) ? L"UP" : L"DOWN"; }
std::wstring bassRangeText(float value) { return isFirst(value) ? L"HI" : L"LO"; }
std::wstring bassBoostText(float value) { return isSecond(value) ? L"ON" : L"OFF"; }

// Tenths with gaps: the modes are 3, 4, 6 and 7, the numbers that bassModeText() and bass()
// compare with.
constexpr float kBassModes[] = {0.3f, 0.4f, 0.6f, 0.7f}, kBassSwitch[] = {0.4f, 0.6f};
constexpr ParamRow kBassControls[] = {
    {"Mix",         1.0f},
    choiceRow("Mode",  0.3f, bassModeText,      kBassModes),
    choiceRow("Sweep", 0.4f, bassDirectionText, kBassSwitch).as(Control::Switch).withNames(),
    choiceRow("Range", 0.4f, bassRangeText,     kBassSwitch).as(Control::Switch).withNames(),
    {"Peak",        0.5f},
    {"Sensitivity", 0.5f},
    choiceRow("Touch", 0.4f, bassBoostText,     kBassSwitch).as(Control::Switch),
};
/// "UP" rests at the top: a note pushes the filter down, and it rises as the note dies.
EnvelopeSettings bass(const Knobs& knobs) {
    const int mode = tenthOf(knobs[1]);
    // The knob is doubled, so 0.5 means a sensitivity of 1. It sets the depth of the sweep, and
    // with Touch on it scales the detector as well.
    const float mix = knobs[0], sensitivity = 2.0f * knobs[5];
    const float depthHz = sensitivity * (isFirst(knobs[3]) ? 1800.0f : 1400.0f);
    const bool restsAtTop = isFirst(knobs[2]);
    return {.response = mode == 3 ? Response::LowPass : mode == 4 || mode == 7 ? Response::BandPass : Response::HighPass,
            .q = 3.999f * knobs[4] + 0.001f,
            .detectorGain = isSecond(knobs[6]) ? sensitivity : 1.0f,
            .restHz = restsAtTop ? 200.0f + depthHz : 200.0f,
            .sweepHz = restsAtTop ? -depthHz : depthHz,
            .wet = mix,
            .dry = mode == 7 ? 1.0f : 1.0f - mix};
}

constexpr EnvelopeDesign FxMuTron =    {.controls = kOldFunkControls, .settings = oldFunk, .peakLevel = 0.18883881f, .keepsLows = true};
constexpr EnvelopeDesign FxMuTronIII = {.controls = kFunkControls,    .settings = funk,    .peakLevel = 0.18883881f, .keepsLows = true};
constexpr EnvelopeDesign FxQtron =     {.controls = kQuackControls,   .settings = quack,   .peakLevel = 0.12589255f};
// The lowest frequency equals the bottom of the sweep in bass(); keep the two in step.
constexpr EnvelopeDesign FxBassEnvelopeFilter = {
    .controls = kBassControls, .settings = bass, .attackSeconds = 0.01f, .releaseSeconds = 0.08f,
    .mostEnvelope = 1e6f, .lowestHz = 200.0f};

// The design is a template argument by reference, so it must be a constant with static storage,
// not a local one. Each design gets its own instance of make.
template <const EnvelopeDesign& design>
constexpr EffectEntry filter(const char* key, const char* name, const char* kind) {
    return {key, make<EnvelopeFilter, design>, Category::FILT, name, kind, Figure::Wah};
}

// These two have names because the list below uses each twice, the second time under another key.
constexpr EffectEntry
    kFunk = startingSofter(4, filter<FxMuTronIII>("Ulvo2.MuTronIII", "Funk Touch", "Envelope filter, keeps the lows")),
    kBass = filter<FxBassEnvelopeFilter>("Ulvo2.BassEnvelopeFilter", "Bass Touch", "Envelope filter for basses");
constexpr EffectEntry kEffects[] = {
    kFunk, alsoAs("VANTLE.MuTronIII", kFunk),
    kBass, alsoAs("VANTLE.BassEnvelopeFilter", kBass),
    startingSofter(4, filter<FxMuTron>("MuTron", "Old Funk", "Envelope filter, the early one")),
    filter<FxQtron>("QTron", "Quack", "Envelope filter, sweeps the whole sound"),
};
// clang-format on

}  // namespace

// The span points into a constant array, so it stays valid for as long as the program runs.
std::span<const EffectEntry> envelopeFilterEffects() { return kEffects; }
