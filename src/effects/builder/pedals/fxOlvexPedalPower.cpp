#include "effects/builder/pedals/fxOlvexPedalPower.h"

#include "dsp/math/gain.h"
#include "effects/builder/rows.h"

namespace {

// clang-format off
enum Param { Voltage, Attack, Release, Ratio, Sag, Output };

struct Supply { const wchar_t* name; float thresholdDb; float makeUpDb; };
constexpr Supply kSupplies[] = {{L"6V", -30, 15}, {L"9V", -20, 10}, {L"12V", -10, 5}, {L"18V", 0, 0}, {L"??V", 0, 0}};
struct Pace { const wchar_t* name; float attackSeconds; float releaseSeconds; };
constexpr Pace kPaces[] = {{L"SLOW", 0.08f, 1.1f}, {L"MID", 0.0401f, 0.575f}, {L"FAST", 0.0002f, 0.05f}};
struct Strength { const wchar_t* name; float ratio; };
constexpr Strength kStrengths[] = {{L"1:1", 1}, {L"2:1", 2}, {L"4:1", 4}, {L"8:1", 8}};

const Supply& supplyAt(float v) {
    return kSupplies[v < 0.001f ? 0 : v < 0.002f ? 1 : v < 0.003f ? 2 : v < 0.004f ? 3 : 4];
}
const Pace& paceAt(float v) { return kPaces[v < 0.3f ? 0 : v < 0.8f ? 1 : 2]; }
const Strength& strengthAt(float v) { return kStrengths[v < 0.2f ? 0 : v < 0.5f ? 1 : v < 0.8f ? 2 : 3]; }

std::wstring supplyText(float value) { return supplyAt(value).name; }
std::wstring paceText(float value) { return paceAt(value).name; }
std::wstring strengthText(float value) { return strengthAt(value).name; }

constexpr auto kVoltageCodes = makeCodes<4>();
constexpr float kStrengthStops[] = {0.0f, 0.4f, 0.7f, 1.0f};
constexpr ParamRow steps(const char* label, float initial, ParamText text, std::span<const float> stops) {
    return {.label = label, .initial = initial, .control = Control::SteppedKnob, .text = text, .stops = stops};
}
constexpr ParamRow kRows[] = {
    steps("Voltage", 0.003f, supplyText,   kVoltageCodes),
    steps("Attack",  0.5f,   paceText,     kThreeStops),
    steps("Release", 0.5f,   paceText,     kThreeStops),
    steps("Ratio",   0.4f,   strengthText, kStrengthStops),
    stageKnob("Sag", 0.5f),
    spareRow(0.5f),
};
constexpr MeterRow kMeters[] = {{.label = "Sagging", .dataId = 0, .empty = 0, .full = 1, .text = nullptr}};
// clang-format on

}  // namespace

fxOlvexPedalPower::fxOlvexPedalPower() : MeteredFx(kRows) {
    setDefaults({Attack, Release, Ratio, Voltage, Sag, Output});
}

void fxOlvexPedalPower::apply(int, float) {
    const Supply& supply = supplyAt(value(Voltage));
    const float ratio = strengthAt(value(Ratio)).ratio;
    m_thresholdDb = supply.thresholdDb - 15.0f * turned(value(Sag));
    m_sag.set({.thresholdDb = m_thresholdDb,
               .ratio = ratio,
               .attackSeconds = paceAt(value(Attack)).attackSeconds,
               .releaseSeconds = paceAt(value(Release)).releaseSeconds});
    m_level.set(dbToGain(supply.makeUpDb));
}

void fxOlvexPedalPower::run(std::span<float> block) noexcept {
    m_sag.process(block);
    m_level.scale(block);
}

std::span<const MeterRow> fxOlvexPedalPower::meterRows() const { return kMeters; }

float fxOlvexPedalPower::reading(int32_t) noexcept {
    return gainToDb(m_sag.level()) >= m_thresholdDb ? 1.0f : 0.0f;
}
