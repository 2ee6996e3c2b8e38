// Compressors with one meter, and a selector for what it shows. They start taking 3 to 6 dB off a
// guitar, and giving them back.

#include "core/text/formatWide.h"
#include "dsp/envelopes/PeakMeter.h"
#include "effects/dynamics/compressors/PeakCompressor.h"
#include "effects/dynamics/compressors/ReductionNeedle.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/frame/textlessRows.h"

namespace {

using Knobs = CompressorDesign::Knobs;

namespace rack {

// The values are parameter indices and follow the rows of kControls one by one; settings() and
// meterRows() read the knobs through them.
enum Param { Ratio, Attack, Release, Threshold, Input, Output, Selector };
// Goes with the names in ratioText entry by entry: both are picked by nearestCode(value, 6), so
// the last stop shows ALL and compresses at 50 to 1.
constexpr float kRatios[] = {1, 4, 8, 12, 20, 50};

// The bounds lie halfway between the codes 0, 0.1 and 0.2 of kMeterCodes, so a code that arrives
// slightly rounded still picks its meter: 0.1 gives 1.
int meterOf(float value) { return value < 0.05f ? 0 : value < 0.15f ? 1 : 2; }

std::wstring ratioText(float value) {
    constexpr const wchar_t* kNames[] = {L"1", L"4", L"8", L"12", L"20", L"ALL"};
    return kNames[nearestCode(value, 6)];
}
std::wstring speedText(float value) { return formatWide(L"%1.1f", 8.0f * value + 1.0f); }
// The range is -60 to 0 dB, with a decimal only above -10: 0.8 shows -12dB and 0.9 shows -6.0dB.
// Exactly 0 dB has its own text because the format would leave out the minus.
std::wstring thresholdText(float value) {
    const float db = 60.0f * value - 60.0f;
    return db == 0.0f ? L"-0.0dB" : formatWide(db > -10.0f ? L"%1.1fdB" : L"%1.0fdB", db);
}
std::wstring meterText(float value) {
    constexpr const wchar_t* kNames[] = {L"Preamp", L"GR", L"Output"};
    return kNames[meterOf(value)];
}

// clang-format off
constexpr float kMeterCodes[] = {0.0f, 0.1f, 0.2f};
constexpr ParamRow kControls[] = {
    listRow("Ratio", 1, ratioText, 6).as(Control::SteppedKnob),
    knobRow("Attack",    0.5f, speedText),
    knobRow("Release",   0.5f, speedText),
    knobRow("Threshold", 0.8f, thresholdText).startingAt(0.55f),
    centredRow("Input"),
    centredRow("Output").startingAt(0.62f),
    {"Meter", 0.1f, Control::List, meterText, meterText, 2, kMeterCodes},
};
// Lies in the order of meterOf's results, and the numbers are the ids that reading() gets.
constexpr MeterRow kMeters[] = {vuMeter("Preamp", 0), reductionMeter("Reduction", 1), vuMeter("Output", 2)};
// clang-format on

/// Attack and release get faster as they are turned up.
CompressorSettings settings(const Knobs& knobs) {
    // Attack and release run from long to short times, so 0.5 gives 40.1 ms and 575 ms. Input and
    // Output both span -15 to +15 dB around 0.5, where the gain is 1.
    return {.thresholdDb = 60.0f * knobs[Threshold] - 60.0f,
            .ratio = kRatios[nearestCode(knobs[Ratio], 6)],
            .attackSeconds = std::lerp(0.08f, 0.0002f, knobs[Attack]),
            .releaseSeconds = std::lerp(1.1f, 0.05f, knobs[Release]),
            .level = dbToGain(30.0f * knobs[Output] - 15.0f),
            .pad = dbToGain(30.0f * knobs[Input] - 15.0f)};
}
constexpr CompressorDesign kDesign = {kControls, settings};

}  // namespace rack

// Feeds both peak meters whatever the selector shows, so a switch finds a meter that is already up
// to date.
class FxCompRack final : public TextlessBeyond<MeteredFx<3, PeakCompressor>> {
public:
    FxCompRack() : TextlessBeyond(rack::kDesign) {}
    // Hands out a single row of the static table, so the span stays valid after the call; which
    // row it is changes with the selector.
    std::span<const MeterRow> meterRows() const override {
        return {&rack::kMeters[rack::meterOf(value(rack::Selector))], 1};
    }

private:
    void measureInput(std::span<const float> sound) noexcept override { m_input.process(sound); }
    void measureOutput(std::span<const float> sound) noexcept override { m_output.process(sound); }
    float reading(int32_t dataId) noexcept override {
        // Above 0 would mean gain, which this meter does not show, and -100 keeps a vanishing gain
        // finite.
        if (dataId == 1) return std::clamp(reductionDb(), -100.0f, 0.0f);
        return onVuScale((dataId == 0 ? m_input : m_output).db());
    }

    PeakMeter m_input;
    PeakMeter m_output;
};

namespace leveller {

enum Param { Mode, Gain, PeakReduction, Selector };

int meterOf(float value) { return value < 0.3f ? 0 : value < 0.7f ? 1 : 2; }

std::wstring modeText(float value) { return value < 0.5f ? L"COMPRESS" : L"LIMIT"; }
std::wstring hundredthsText(float value) { return formatWide(L"%1.0f", 100.0f * value); }
std::wstring meterText(float value) {
    constexpr const wchar_t* kNames[] = {L"Output +10", L"GR", L"Output +4"};
    return kNames[meterOf(value)];
}

// clang-format off
constexpr ParamRow kControls[] = {
    switchRow("Mode", 0.0f, modeText).withNames(),
    knobRow("Gain",      0.0f, hundredthsText).startingAt(0.17f),
    knobRow("Reduction", 0.5f, hundredthsText).startingAt(0.73f),
    {"Meter", 0.0f, Control::List, meterText, meterText, 2, kThreeStops},
};
constexpr MeterRow kMeters[] = {vuMeter("Output +10", 0), reductionMeter("Reduction", 1), vuMeter("Output +4", 2)};
// clang-format on

/// Like an optical cell it lets go of the first half at once, and of the rest slowly.
CompressorSettings settings(const Knobs& knobs) {
    const float reduction = knobs[PeakReduction];
    // One knob moves threshold and ratio together. Halfway it gives -20 dB with a ratio of 2 in
    // COMPRESS or 95 in LIMIT; at 0 COMPRESS has a ratio of 1 and so leaves the level alone, while
    // LIMIT still has 90 at a threshold of 0 dB.
    return {.thresholdDb = -40.0f * reduction,
            .ratio = knobs[Mode] < 0.5f ? 2.0f * reduction + 1.0f : 10.0f * reduction + 90.0f,
            .attackSeconds = 0.01f,
            .releaseSeconds = 0.06f,
            .level = dbToGain(20.0f * knobs[Gain]),
            .slowReleaseSeconds = 2.5f};
}
constexpr CompressorDesign kDesign = {kControls, settings};

}  // namespace leveller

class fxLA2AComp final : public MeteredFx<3, PeakCompressor> {
public:
    fxLA2AComp() : MeteredFx(leveller::kDesign) {}
    std::span<const MeterRow> meterRows() const override {
        return {&leveller::kMeters[leveller::meterOf(value(leveller::Selector))], 1};
    }

private:
    void measureOutput(std::span<const float> sound) noexcept override { m_output.process(sound); }
    float reading(int32_t dataId) noexcept override {
        if (dataId == 1) return std::clamp(m_needle.read(reductionDb()), -100.0f, 0.0f);
        // The +10 setting reads 6 dB lower than +4 for the same sound: an output of 0 dB goes to
        // the scale as -10 or as -4.
        return onVuScale(m_output.db() - (dataId == 0 ? 10.0f : 4.0f));
    }

    PeakMeter m_output{0.0f, 0.4f};
    ReductionNeedle m_needle;
};

// clang-format off
constexpr EffectEntry
    kRack =     {"Ulvo2.CompRack", make<FxCompRack>, Category::NG, "Rack Squeeze", "Compressor with ratio steps and a meter", Figure::Compressor},
    kLeveller = {"Ulvo2.LA2A", make<fxLA2AComp>, Category::NG, "Leveller",     "Compressor, optical, lets go slowly",     Figure::Compressor};
constexpr EffectEntry kEffects[] = {
    kRack,     alsoAs("VANTLE.CompRack", kRack),
    kLeveller, alsoAs("VANTLE.LA2A", kLeveller),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> studioCompressorEffects() { return kEffects; }
