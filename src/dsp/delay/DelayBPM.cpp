/*
 * Translates a knob position into a note length, as seconds or as text. Both classes go through
 * select() and secondsOf() and differ just in their table, so the time and the text shown for a
 * knob always agree.
 */
#include "dsp/delay/DelayBPM.h"

#include <algorithm>

#include "dsp/math/toInt.h"

namespace {

// clang-format off
constexpr NoteDivision kAll[] = {
    {L"1/32", 1.0f / 32}, {L"1/32t", 1.0f / 48}, {L"1/32d", 3.0f / 64},
    {L"1/16", 1.0f / 16}, {L"1/16t", 1.0f / 24}, {L"1/16d", 3.0f / 32},
    {L"1/8",  1.0f / 8},  {L"1/8t",  1.0f / 12}, {L"1/8d",  3.0f / 16},
    {L"1/4",  1.0f / 4},  {L"1/4t",  1.0f / 6},  {L"1/4d",  3.0f / 8},
    {L"1/2",  1.0f / 2},  {L"1/2t",  1.0f / 3},  {L"1/2d",  3.0f / 4},
    {L"1/1",  1.0f},
};
// Leaves out kAll[1] and kAll[2]. The knob is scaled by the table's size, so adding or removing an
// entry changes what stored values mean.
constexpr NoteDivision kWithoutShortest[] = {
    kAll[0], kAll[3], kAll[4],  kAll[5],  kAll[6],  kAll[7],  kAll[8],
    kAll[9], kAll[10], kAll[11], kAll[12], kAll[13], kAll[14], kAll[15],
};
// clang-format on

const NoteDivision& select(std::span<const NoteDivision> divisions, float value) noexcept {
    const auto last = static_cast<int32_t>(divisions.size()) - 1;
    // Presets store six decimals: 2/13 comes back a little below its band.
    const float position = (value + 1e-4f) * static_cast<float>(last);
    // The clamp catches knobs outside 0 to 1. At 1 the position is 13.0013 of 13, which is the
    // last entry.
    return divisions[static_cast<std::size_t>(std::clamp(toInt(position), 0, last))];
}

float secondsOf(const NoteDivision& division, float bpm) noexcept {
    // A beat lasts 60 / bpm seconds, so the tempo must be above 0. At 120, "1/8d" gives 0.5 * 4 *
    // 3/16 = 0.375 s.
    return static_cast<float>(60.0 / bpm * 4.0 * division.fraction);
}

}  // namespace

const std::span<const NoteDivision> DelayBPM::kDivisions = kWithoutShortest;
const std::span<const NoteDivision> OlvexDelayDelayBPM::kDivisions = kAll;

float DelayBPM::getDelayTime(float value, float bpm) const noexcept {
    return secondsOf(select(kDivisions, value), bpm);
}
std::wstring DelayBPM::getDivisionText(float value) const { return select(kDivisions, value).text; }

float OlvexDelayDelayBPM::getDelayTime(float value, float bpm) const noexcept {
    return secondsOf(select(kDivisions, value), bpm);
}
std::wstring OlvexDelayDelayBPM::getDivisionText(float value) const {
    return select(kDivisions, value).text;
}
