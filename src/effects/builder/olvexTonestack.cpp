#include "effects/builder/olvexTonestack.h"

#include <algorithm>

#include "dsp/amp/Tonestack.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/toInt.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"

using namespace stage;

namespace {

// clang-format off
enum Place { Type, Bass, Middle, Treble, Band1, Freq1, Band2, Freq2, Band3, Freq3, Band4, Freq4 };

// Which controls a type shows behind its own.
struct Layout { int count; int shows[6]; };
constexpr Layout kLayouts[] = {
    {3, {Bass, Middle, Treble}},
    {3, {Band1, Band2, Band4}},
    {4, {Band1, Freq2, Band2, Band4}},
    {4, {Band1, Band2, Band3, Band4}},
    {6, {Band1, Freq1, Band2, Freq2, Band4, Freq4}},
};

constexpr int kBands = -1;
struct TypeRow { int tonestack; int layout; };
constexpr TypeRow kTypes[] = {
    {Tonestack::Dlx65, 0},    {Tonestack::Dlx57, 0},   {Tonestack::Bassman59, 0}, {Tonestack::AC30TB, 0},
    {Tonestack::JCM800, 0},   {Tonestack::AD30, 0},    {Tonestack::Fire625, 0},   {Tonestack::Rect2, 0},
    {Tonestack::EVH3, 0},     {kBands, 3},             {kBands, 2},               {Tonestack::Dlx65, 0},
    {kBands, 1},              {kBands, 1},             {kBands, 4},               {Tonestack::DC30, 0},
    {Tonestack::DR103, 0},    {Tonestack::Route66, 0}, {Tonestack::Sansamp, 0},   {Tonestack::SuperSonic, 0},
    {kBands, 2},
};
constexpr int kTweed = 1, kTopBoost = 3, kWide = 20;  // types with something of their own
constexpr int kUnknown = 2;  // what a number that names no type sounds like
// clang-format on

const TypeRow& typeAt(float value) {
    for (int type = 0; type < std::ssize(kTypes); ++type) {
        if (isCode(value, type)) return kTypes[type];
    }
    return kTypes[kUnknown];
}
bool hasBands(float value) { return typeAt(value).tonestack == kBands; }
bool hasPeak(float value) { return isCode(value, kTweed) || isCode(value, kTopBoost); }

bool tonestack(std::span<const float> v, StageNumbers& numbers) {
    const int type = typeAt(v[Type]).tonestack;
    if (type == kBands) return false;  // it rests
    numbers = {static_cast<float>(type), v[Bass], v[Middle], v[Treble]};
    return true;
}
bool extraPeak(std::span<const float> v, StageNumbers& numbers) {
    const bool isTweed = isCode(v[Type], kTweed);
    numbers = {24.0f * turned(v[isTweed ? Bass : Middle]) - 12.0f, isTweed ? 150.0f : 700.0f, 1.0f};
    return true;
}
/// A control that the type doesn't show rests in the middle, since nothing stores it.
float shown(std::span<const float> v, int control) {
    const Layout& layout = kLayouts[typeAt(v[Type]).layout];
    const bool isShown = std::ranges::count(std::span(layout.shows, layout.count), control) > 0;
    return isShown ? turned(v[control]) : 0.5f;
}
float secondHz(std::span<const float> v) {
    const float knob = shown(v, Freq2);
    return isCode(v[Type], kWide) ? 150.0f + 2850.0f * KnobTaper::gainAt(0, knob)
                                  : 200.0f + 600.0f * knob;
}
template <int band, int lowHz, int highHz>
bool peakOfBand(std::span<const float> v, StageNumbers& numbers) {
    const float hz = band == Band2 ? secondHz(v) : lowHz + (highHz - lowHz) * shown(v, band + 1);
    numbers = {24.0f * shown(v, band) - 12.0f, hz, 1.0f};
    return true;
}

std::wstring typeText(float value) { return formatWide(L"%1.1f", 1000.0f * value); }
template <int from, int to>
std::wstring hertz(float value) {
    return formatWide(L"%1.1fHz", from + (to - from) * value);
}
std::wstring secondText(std::span<const float> v, int control) {
    return control == Freq2 ? formatWide(L"%1.1fHz", secondHz(v)) : L"";
}

constexpr auto kTypeCodes = makeCodes<21>();

// clang-format off
constexpr ParamRow kControls[] = {
    stageList("Type", 0.5f, typeText, kTypeCodes),
    stageCentred("Bass"), stageCentred("Middle"), stageCentred("Treble"),
    stageCentred("Low", text::decibels<-12, 12>),      stageKnob("Low Freq", 0.5f, hertz<60, 200>),
    stageCentred("Low Mid", text::decibels<-12, 12>),  stageKnob("Low Mid Freq", 0.5f),
    stageCentred("High Mid", text::decibels<-12, 12>), stageKnob("High Mid Freq", 0.5f, hertz<800, 2000>),
    stageCentred("High", text::decibels<-12, 12>),     stageKnob("High Freq", 0.5f, hertz<3000, 5000>),
};
constexpr Stage kStages[] = {
    tone(0, 0, 0, 0).by(tonestack).unless("Type", hasBands),
    peak(0, 0, 1).by(extraPeak).when("Type", hasPeak),
    peak(0, 0, 1).by(peakOfBand<Band1, 60, 200>).when("Type", hasBands),
    peak(0, 0, 1).by(peakOfBand<Band2, 200, 800>).when("Type", hasBands),
    peak(0, 0, 1).by(peakOfBand<Band3, 800, 2000>).when("Type", hasBands),
    peak(0, 0, 1).by(peakOfBand<Band4, 3000, 5000>).when("Type", hasBands),
};
// clang-format on

constexpr auto kShownRows = [] {
    std::array<std::array<ParamRow, 7>, std::size(kLayouts)> rows{};
    for (std::size_t layout = 0; layout < rows.size(); ++layout) {
        rows[layout][0] = kControls[Type];
        for (int i = 0; i < kLayouts[layout].count; ++i) {
            rows[layout][i + 1] = kControls[kLayouts[layout].shows[i]];
        }
    }
    return rows;
}();

}  // namespace

constexpr BuilderDesign olvexTonestack = {kControls, kStages, {}, secondText};

olvexTonestackReorderParameter::olvexTonestackReorderParameter()
    : DecoratorFx(new BuilderFx(olvexTonestack), true) {}

int32_t olvexTonestackReorderParameter::inner(int32_t index) const noexcept {
    const Layout& layout = kLayouts[m_layout];
    if (index == 0) return Type;
    return index > 0 && index <= layout.count ? layout.shows[index - 1] : -1;
}

void olvexTonestackReorderParameter::setParameter(int32_t index, float value) {
    if (index == 0) {
        const int32_t type = toInt(value * 1000.0f + 0.5);
        if (type >= 0 && type < std::ssize(kTypes)) m_layout = kTypes[type].layout;
    }
    m_pInner->setParameter(inner(index), value);
}

float olvexTonestackReorderParameter::getParameter(int32_t index) {
    return m_pInner->getParameter(inner(index));
}

std::wstring olvexTonestackReorderParameter::getParameterText(int32_t index) {
    return m_pInner->getParameterText(inner(index));
}

std::wstring olvexTonestackReorderParameter::getParameterText(int32_t index, float value) {
    return m_pInner->getParameterText(inner(index), value);
}

int32_t olvexTonestackReorderParameter::getParameterCount() { return kLayouts[m_layout].count + 1; }

std::span<const ParamRow> olvexTonestackReorderParameter::parameterRows() const {
    return std::span(kShownRows[m_layout]).first(kLayouts[m_layout].count + 1);
}
