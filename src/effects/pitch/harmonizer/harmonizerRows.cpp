#include "effects/pitch/harmonizer/harmonizerRows.h"

#include "effects/frame/paramTexts.h"
#include "effects/pitch/pitchRows.h"

namespace harmonizer {
namespace {

constexpr auto kTwelveCodes = makeCodes<12>();
constexpr float kIntervals[] = {0.1f, 0.15f, 0.2f, 0.25f, 0.3f, 0.35f, 0.4f, 0.5f,
                                0.6f, 0.65f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f};

int swingIndex(float value) noexcept { return toInt(std::round(value * 1000.0f)); }

std::wstring syncText(float value) { return value < 0.5f ? L"BPM OFF" : L"BPM ON"; }
std::wstring scaleText(float value) { return value > 0.5f ? L"Minor" : L"Major"; }
std::wstring zeroText(float) { return L"0"; }
std::wstring swingText(float value) {
    constexpr const wchar_t* kTexts[] = {L"-1",   L"-3/4", L"-1/2", L"-1/4", L"+0",
                                         L"+1/4", L"+1/2", L"+3/4", L"+1"};
    const int index = swingIndex(value);
    return index >= 0 && index < std::ssize(kTexts) ? kTexts[index] : text::tenths(value);
}
std::wstring withSign(int number) { return formatWide(number > 0 ? L"+%d" : L"%d", number); }
std::wstring intervalText(float value) { return withSign(intervalOf(value)); }
std::wstring givenIntervalText(float value) {
    return formatWide(value >= 0.5f ? L"+%d" : L"%d", intervalOf(value));
}
std::wstring octaveText(float value) { return withSign(octaveOf(value)); }

constexpr ParamRow codesRow(const char* label, int initial, ParamText text, std::size_t count) {
    return choiceRow(label, kTwelveCodes[initial], text, std::span(kTwelveCodes).first(count));
}
constexpr ParamRow levelRow(const char* card, float initial) {
    return knobRow("Level", initial).inCard(card);
}
constexpr ParamRow intervalRow(const char* card, float initial) {
    ParamRow row = choiceRow("Interval", initial, intervalText, kIntervals);
    row.given = givenIntervalText;
    return row.as(Control::SteppedKnob).inCard(card).shownAs(intervalText);
}
constexpr ParamRow octaveRow(const char* card) {
    return choiceRow("Octave", 0.5f, octaveText, kThreeStops).as(Control::SteppedKnob).inCard(card);
}

// clang-format off
constexpr ParamRow kRows[] = {
    switchRow("Sync", 0.0f, syncText),
    knobRow("Time", 0.0f),
    codesRow("Swing", 4, swingText, 9).as(Control::SteppedKnob),
    knobRow("Feedback", 0.0f),
    {.label = "Mix", .initial = 0.5f, .text = text::percent},
    choiceRow("Scale", 0.0f, scaleText, kUnitRange),
    codesRow("Key", 0, text::tenths, 12),
    codesRow("", 0, zeroText, 8).as(Control::Hidden),
    levelRow("Voice 1", 1.0f), intervalRow("Voice 1", 0.65f), octaveRow("Voice 1"),
    levelRow("Voice 2", 0.0f), intervalRow("Voice 2", 0.5f),  octaveRow("Voice 2"),
    levelRow("Voice 3", 0.0f), intervalRow("Voice 3", 0.5f),  octaveRow("Voice 3"),
    levelRow("Voice 4", 0.0f), intervalRow("Voice 4", 0.5f),  octaveRow("Voice 4"),
};
// clang-format on

}  // namespace

std::span<const ParamRow> rows() { return kRows; }

float freeSeconds(float value) noexcept {
    return turned(KnobTaper::gainAt(5, turned(value))) * 0.999f + 0.001f;
}

float swingOf(float value) noexcept {
    const int index = swingIndex(value);
    return index >= 0 && index <= 8 ? 0.25f * static_cast<float>(index - 4) : 0.0f;
}

int intervalOf(float value) noexcept {
    const int size = toInt(std::round(std::abs(value - 0.5f) * 20.0f));
    return size < 2 || size > 8 ? 0 : value < 0.5f ? -size : size;
}

int octaveOf(float value) noexcept {
    return value < 0.333f ? -1 : value < 0.666f || value > 1.0f ? 0 : 1;
}

KeyOfVoices keyOf(float key, float scale) noexcept {
    const int root = codeIndex(key);
    return root >= 0 && root < 12 ? KeyOfVoices{root, scale > 0.5f} : KeyOfVoices{0, false};
}

std::wstring KeyOfVoices::name() const {
    constexpr const wchar_t* kRoots[] = {L"C",     L"C#/Db", L"D",     L"D#/Eb", L"E",     L"F",
                                         L"F#/Gb", L"G",     L"G#/Ab", L"A",     L"A#/Bb", L"B"};
    return std::wstring(kRoots[root]) + (isMinor ? L" Min" : L" Maj");
}

}  // namespace harmonizer
