/*
 * Turns the interval knob and the treadle into a shift in semitones, and supplies the stops and
 * texts of that knob. The mode picks one of two tables, the knob an entry in it, and the treadle a
 * point between that entry's heel and toe. Within a step followTreadle() belongs before
 * semitones(), which otherwise works with the position of the step before.
 */
#include "effects/pitch/treadles/TreadlePedal.h"

#include "dsp/math/toInt.h"
#include "effects/frame/knobLaws.h"

namespace {

// clang-format off
constexpr TreadlePedal::Sweep kShifts[] = {
    {0,  24, L"2 Oct Up"}, {0,  12, L"1 Oct Up"},   {0,   7, L"P5 Up"},
    {0,   5, L"P4 Up"},    {0,   2, L"M2 Up"},      {0,  -5, L"P4 Down"},
    {0,  -7, L"P5 Down"},  {0, -12, L"1 Oct Down"}, {0, -24, L"2 Oct Down"},
    {0, -36, L"3 Oct Down"},
};
constexpr TreadlePedal::Sweep kHarmonies[] = {
    {-12, 12, L"Oct Dn/Oct Up"}, {-7, -5, L"P5 Dn/P4 Dn"}, {-5, -3, L"P4 Dn/m3 Dn"},
    {  7, 11, L"P5 Up/M7 Up"},   { 7,  9, L"P5 Up/M6 Up"}, { 5,  7, L"P4 Up/P5 Up"},
    {  4,  5, L"M3 Up/P4 Up"},   { 3,  4, L"m3 Up/M3 Up"}, { 2,  4, L"M2 Up/M3 Up"},
};
// clang-format on

}  // namespace

std::wstring TreadlePedal::modeText(float value) { return value < 0.5f ? L"Shifter" : L"Harmony"; }

std::span<const TreadlePedal::Sweep> TreadlePedal::sweeps() const noexcept {
    if (isHarmony()) return kHarmonies;
    return kShifts;
}

const TreadlePedal::Sweep* TreadlePedal::sweepAt(float value) const noexcept {
    const int entry = codeIndex(value, 10.0f);
    if (entry < 0 || entry >= std::ssize(sweeps())) return nullptr;
    // The bound above is that of the current table. An index of 9 is therefore null in Harmony,
    // which has nine entries, while Shifter gives entry 8 for it if deepestEntry is 8.
    return &sweeps()[std::min(entry, m_layout.deepestEntry)];
}

std::vector<float> TreadlePedal::panelStops(int32_t index) {
    if (index != Interval) return {};
    return {kStops,
            kStops + std::min<std::ptrdiff_t>(std::ssize(sweeps()), m_layout.deepestEntry + 1)};
}

std::wstring TreadlePedal::panelText(int32_t index, float value) {
    if (index != Interval) return {};
    const Sweep* sweep = sweepAt(value);
    return sweep ? sweep->name : text::tenths(value);
}

float TreadlePedal::level() const noexcept { return 0.9f * tapered(value(Level)) + 0.1f; }

void TreadlePedal::followTreadle() noexcept {
    constexpr float kShare = 0.05f, kArrived = 0.001f;
    const float target = turned(value(m_layout.treadle));
    m_position += kShare * (target - m_position);
    // Without this snap the position would only creep towards its target, and isAtHeel() compares
    // with exactly 0. From 1 down to 0 it takes about 135 steps.
    if (std::abs(target - m_position) < kArrived) m_position = target;
}

float TreadlePedal::semitones(const Sweep& sweep) const noexcept {
    return std::lerp(sweep.heel, sweep.toe, m_position);
}
