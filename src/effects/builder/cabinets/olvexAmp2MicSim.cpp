#include "effects/builder/cabinets/olvexAmp2MicSim.h"

#include <algorithm>
#include <cmath>

#include "dsp/envelopes/KnobTaper.h"

namespace {

struct Microphone {
    const wchar_t* name;
    float gain;
    std::size_t colours;
    FilterRow colour[4];
};

constexpr auto* kLow = biquad::lowShelf;
constexpr auto* kHigh = biquad::highShelf;
constexpr auto* kPeak = biquad::peaking;

// clang-format off
constexpr Microphone kMicrophones[olvexAmp2MicSim::kTypes] = {
    {L"Bypass", 1.0f, 0, {}},
    {L"SM57",   1.0f, 0, {}},  // all responses were taken with one
    {L"MD421",  0.8f, 3, {{kLow, 4, 250, 4}, {kPeak, 3, 3800, 4}, {kPeak, -3, 6000, 4}}},
    {L"R121",   0.8f, 4, {{kLow, 2, 100, 4}, {kLow, 3, 300, 4},   {kHigh, -3, 3000, 8},    {kHigh, -3, 4000, 4}}},
    {L"C414B",  0.8f, 4, {{kLow, 2, 100, 4}, {kHigh, -1, 1000, 4}, {kPeak, -3, 6000, 1.5f}, {kHigh, 0, 6000, 8}}},
};
// clang-format on

/// Far away the lows go, 12 dB at most.
float farCutDb(float distance) { return -12.0f * KnobTaper::gainAt(5, (distance - 0.3f) / 0.7f); }

}  // namespace

const wchar_t* olvexAmp2MicSim::nameOf(int type) noexcept {
    return kMicrophones[std::clamp(type, 0, kTypes - 1)].name;
}

void olvexAmp2MicSim::setMicType(int type) noexcept {
    if (!exists(type)) return;
    const Microphone& mic = kMicrophones[type];
    m_type = type;
    m_colour.choose({mic.colour, mic.colours}, mic.gain);
}

void olvexAmp2MicSim::setPosition(float x, float y, float distance) noexcept {
    const float away = std::clamp(distance, 0.0f, 1.0f);
    const bool near = away < 0.3f;
    const float r = std::min(std::hypot(2.0f * x - 1.0f, 2.0f * y - 1.0f), 1.0f);
    // clang-format off
    const FilterRow rows[] = {
        {kLow,  r * (12.15f - 11.25f * r),     1500.0f, 4.0f},
        {kPeak, r * (6.3f - 4.5f * r),         400.0f,  0.7f},
        {kPeak, r * (0.3f + 4.5f * r),         2400.0f, 2.0f},
        {kPeak, r * (17.4f - 9.0f * r),        3800.0f, 5.0f},
        {kHigh, r * (6.75f * r - 28.05f),      4000.0f, 4.0f},
        {kLow,  near ? 0.0f : farCutDb(away),  1500.0f, 8.0f},
        {kPeak, near ? 6.0f - 20.0f * away : 0.0f, 135.0f, 0.7f},
    };
    // clang-format on
    m_place.set(rows);
}

void olvexAmp2MicSim::process(std::span<float> block) noexcept {
    m_colour.process(block);
    m_place.process(block);
}
