/*
 * Describes the synth's parameters: their rows, the stops of their lists and their texts. The
 * shared rows come first, then one block of equal layout for each voice, and the voice code and
 * namedText both count on that order. The numbers shown come from the same conversion functions
 * that the sound uses, so text and sound agree.
 */
#include "effects/pitch/synth/synthRows.h"

#include "core/text/formatWide.h"

namespace synth {
namespace {

// Each in the middle of the values that choose it: a list shows the nearest stop.
constexpr float kWaves[] = {1 / 12.0f, 3 / 12.0f, 5 / 12.0f, 7 / 12.0f, 9 / 12.0f, 11 / 12.0f};
constexpr float kModes[] = {0.875f, 0.625f, 0.375f};

// The conversion is a template argument, so each instance is a plain function that fits a row's
// text field.
template <float (*meaning)(float)>
std::wstring number(float value) {
    return formatWide(L"%1.1f", meaning(value));
}
template <float (*seconds)(float)>
std::wstring milliseconds(float value) {
    return formatWide(L"%1.1f ms", 1000.0f * seconds(value));
}
float itself(float value) { return value; }
float hundredfold(float value) { return 100.0f * value; }
std::wstring waveText(float value) { return SynthOscillator::getWaveName(waveOf(value)); }
std::wstring modeText(float value) {
    return std::array{L"PITCH", L"ENV", L"ENV + PITCH"}[modeOf(value)];
}

constexpr ParamRow row(const char* label, float initial, ParamText text,
                       Control control = Control::Knob) {
    return {.label = label, .initial = initial, .control = control, .text = text, .shown = text};
}

constexpr auto kRows = [] {
    std::array<ParamRow, FirstVoice + kVoices * kPerVoice> all{
        row("Attack", 0.1f, milliseconds<attackSeconds>),
        row("Release", 0.15f, milliseconds<releaseSeconds>),
        row("Dry", 0.5f, number<hundredfold>).startingAt(0.8f),
        row("Wet", 0.5f, number<hundredfold>).startingAt(0.8f),
    };
    std::size_t next = FirstVoice;
    for (const char* card : {"Voice 1", "Voice 2", "Voice 3"}) {
        // True only for the first card, since `next` moves on at the end of each pass. Voice 1
        // starts with a level of 0.5 and the others at 0, so one voice sounds at first.
        const bool isFirst = next == FirstVoice;
        const ParamRow voice[kPerVoice] = {
            stopsRow("Wave", 0.0f, waveText, kWaves),
            stopsRow("Mode", isFirst ? 1.0f : 0.0f, modeText, kModes),
            row("Freq", 0.5f, number<fixedHz>),
            row("Shift", 0.5f, number<shiftSemitones>, Control::CentredKnob),
            row("Detune", 0.5f, number<detuneCents>, Control::CentredKnob),
            row("Duty", 0.5f, number<dutyOf>, Control::CentredKnob),
            row("Filter", 1.0f, number<cutoffHz>),
            row("Q", 0.01f, number<qOf>),
            row("Level", isFirst ? 0.5f : 0.0f, number<itself>),
            row("Pan", 0.5f, number<itself>, Control::CentredKnob),
        };
        for (const ParamRow& one : voice) all[next++] = one.inCard(card);
    }
    return all;
}();

}  // namespace

std::span<const ParamRow> rows() { return kRows; }

// The first entry moves to the end where the value is. With 0.875 alone, a value of 0 would lie
// nearest to 0.375, the stop of another mode.
std::vector<float> modeStops(float value) {
    return {value < 0.25f ? 0.125f : kModes[0], kModes[1], kModes[2]};
}

// The number must be that of an existing row, as nothing is checked here. Parameter 17 is place
// (17 - 4) % 10 = 3 in its voice and gets "shift "; the wave and the mode get no word.
std::wstring namedText(int param, float value) {
    constexpr const wchar_t* kShared[] = {L"atk ", L"rls ", L"dry ", L"wet "};
    constexpr const wchar_t* kOfVoice[] = {L"",         L"",      L"freq ",   L"shift ",
                                           L"detune ",  L"duty ", L"filter ", L"filterQ ",
                                           L"voiceLV ", L"pan "};
    const wchar_t* word =
        param < FirstVoice ? kShared[param] : kOfVoice[(param - FirstVoice) % kPerVoice];
    return word + kRows[param].text(value);
}

}  // namespace synth
