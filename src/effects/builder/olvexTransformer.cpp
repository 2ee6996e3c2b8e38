#include "effects/builder/olvexTransformer.h"

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "dsp/math/toInt.h"
#include "effects/builder/rows.h"
#include "effects/builder/texts.h"

namespace {

// clang-format off
enum Param {
    Rectifier, Tube, Input, Ratio, Attack, Release, Threshold, Output, Transformer, Speed, Squeeze,
};

struct SagSpeed { float ratio; float attackMs, attackRangeMs, releaseMs, releaseRangeMs; };
constexpr SagSpeed kSpeeds[] = {
    {1.5f, 0.01f, 135.0f,  10.0f, 340.0f},
    {3.0f, 1.0f,  160.0f,  50.0f, 500.0f},
    {5.0f, 10.0f, 200.0f, 100.0f, 800.0f},
};

struct Voicing {
    const wchar_t* name;
    float bodyDb, bodyHz, bodyQ;
    float airDb, airHz, airSlope;
};
constexpr Voicing kVoicings[] = {
    {L"Transformer Type: American",  -2.5f, 450, 0.6f,  2.5f, 2500, 2.3f},
    {L"Transformer Type: British",    1.5f, 102, 1.0f,  3.1f, 3000, 2.0f},
    {L"Transformer Type: Fat Style",  3.5f,  92, 0.7f,  4.0f, 2500, 2.5f},
    {L"Transformer Type: Pure",       0.0f, 100, 0.7f,  0.0f, 2500, 2.5f},
};

const SagSpeed& speedAt(float value) { return kSpeeds[value < 0.0005 ? 0 : value < 0.0015 ? 1 : 2]; }
const Voicing& voicingAt(float value) {
    int voicing = 0;
    while (voicing < 3 && !isCode(value, voicing)) ++voicing;
    return kVoicings[voicing];
}
float decibelsAt(float knob) { return 24.0f * turned(knob) - 12.0f; }

std::wstring voicingText(float value) { return voicingAt(value).name; }
std::wstring tubeText(float value) { return value == 0.0f ? L"Rectifier Tube: GZ 34" : L"Rectifier Tube: 5Y3GT"; }
constexpr text::TwoTexts kRectifier = {L"Rectifier Type: Solid State", L"Rectifier Type: Tube"};
constexpr auto kVoicingCodes = makeCodes<4>();
constexpr auto kSpeedCodes = makeCodes<3>();

constexpr ParamRow kRows[] = {
    stageSwitch("Solid State", 1, text::either<kRectifier>).withNames(),
    stageSwitch("Soft Tube", 0, tubeText).withNames(),
    stageCentred("Input", text::fineDecibels<-12, 12>),
    stageKnob("Ratio", 0.5f), stageKnob("Attack", 0.3f), stageKnob("Release", 0.7f), stageKnob("Sag", 0.5f),
    stageCentred("Output", text::fineDecibels<-12, 12>),
    stageList("Transformer", 0, voicingText, kVoicingCodes),
    {.label = "Speed", .initial = 0, .control = Control::SteppedKnob, .stops = kSpeedCodes},
    stageKnob("Squeeze", 0),
};
// clang-format on

std::wstring gainText(float gain) { return text::plainDecibels(gainToDb(gain)); }
constexpr MeterRow kMeters[] = {{"Sag", 0, 1.0f, 0.25f, nullptr, 0, gainText}};

/// Brings a sound at full level back to where it was.
float makeUp(float thresholdDb, float ratio) {
    const float t = dbToGain(thresholdDb);
    const float half = 0.5f * (ratio + 1.0f);
    return (t * t - 2.0f * t - half + 1.0f) / ((t * t - 2.0f * t) * half);
}

}  // namespace

olvexTransformer::olvexTransformer() : MeteredFx(kRows) {
    setDefaults();
    onSampleRateChanged();
}

void olvexTransformer::onSampleRateChanged() {
    m_above.designHighPass(0.0f, 1860.0f, 0.7f);
    m_below.designLowPass(0.0f, 4640.0f, 0.7f);
    applyAll();
}

PeakRider::Settings olvexTransformer::sag() const noexcept {
    constexpr int32_t kLate = 1, kUsual = 0;
    const SagSpeed& speed = speedAt(value(Speed));
    const float ratio = speed.ratio * KnobTaper::gainAt(kUsual, turned(value(Ratio)));
    const float attack = KnobTaper::gainAt(kLate, turned(value(Attack)));
    const float release = timeTapered(turned(value(Release)));
    const float threshold =
        19.0f * (1.0f - turned(value(Threshold))) - 25.0f + (value(Tube) == 0.0f ? 3.0f : -3.0f);
    return {.thresholdDb = threshold,
            .ratio = std::pow(10.0f, ratio),
            .attackSeconds = 0.001f * (speed.attackMs + speed.attackRangeMs * attack),
            .releaseSeconds = 0.001f * (speed.releaseMs + speed.releaseRangeMs * release),
            .curve = PeakRider::Curve::Knee,
            .kneeDb = value(Rectifier) > 0.5f ? 0.0f : -0.5f * threshold};
}

void olvexTransformer::apply(int param, float value) {
    if (param == Transformer) {
        const Voicing& to = voicingAt(value);
        m_body.designPeaking(to.bodyDb, to.bodyHz, to.bodyQ);
        m_air.designHighShelf(to.airDb, to.airHz, to.airSlope);
    } else if (param == Squeeze) {
        m_upperMiddle.set({.thresholdDb = 30.0f * (1.0f - turned(value)) - 20.0f,
                           .ratio = 70.3f,
                           .attackSeconds = 0.0097535f,
                           .releaseSeconds = 0.83972f});
    } else {
        const PeakRider::Settings to = sag();
        const float tube = this->value(Tube) == 0.0f ? 1.0f : 0.707f;
        m_sag.set(to);
        m_input.set(dbToGain(decibelsAt(this->value(Input))));
        m_output.set(tube * makeUp(to.thresholdDb, to.ratio) *
                     dbToGain(decibelsAt(this->value(Output))));
    }
}

void olvexTransformer::run(std::span<float> block) noexcept {
    float* const sound = block.data();
    const auto frames = static_cast<int32_t>(block.size());
    m_input.scale(block);
    m_sag.process(block);
    m_output.scale(block);
    m_body.process(sound, sound, frames);
    m_air.process(sound, sound, frames);
    inParts<256>(block, [this](std::span<float> part) { squeezeUpperMiddle(part); });
}

void olvexTransformer::squeezeUpperMiddle(std::span<float> block) noexcept {
    std::array<float, 256> memory;
    const auto band = std::span(memory).first(block.size());
    const auto frames = static_cast<int32_t>(block.size());
    m_above.process(block.data(), band.data(), frames);
    m_below.process(band.data(), band.data(), frames);
    for (std::size_t i = 0; i < block.size(); ++i) block[i] -= band[i];
    m_upperMiddle.process(band);
    for (std::size_t i = 0; i < block.size(); ++i) block[i] += band[i];
}

std::wstring olvexTransformer::getParameterText(int32_t index) {
    const PeakRider::Settings at = sag();
    switch (index) {
        case Ratio: return formatWide(L"%1.3f", at.ratio);
        case Attack: return formatWide(L"%1.3fms", 1000.0f * at.attackSeconds);
        case Release: return formatWide(L"%1.3fms", 1000.0f * at.releaseSeconds);
        case Threshold: return formatWide(L"%1.2fdB", at.thresholdDb);
        default: return TableFx::getParameterText(index);
    }
}

std::span<const MeterRow> olvexTransformer::meterRows() const { return kMeters; }
