/*
 * Two compressors built on BandCompressors, one with three bands and an output gain, one with four
 * bands, mute and solo. In both, the number of a parameter is its band times KnobsOfBand plus the
 * knob, so the enums and the tables must keep the same order. The first sets only the band whose
 * knob has moved; the second sets all bands at each change, because a solo in one decides whether
 * the others are heard. Their meters read the reduction straight from the bands.
 */
#include "dsp/math/gain.h"
#include "effects/dynamics/compressors/BandCompressors.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"
#include "effects/frame/textlessRows.h"

namespace {

// The knobs of a band are the same in both compressors, but for the threshold.
float ratio(float value) { return std::pow(10.0f, turned(value)); }
// From 0.5 to 100 ms in a straight line: 0.3 gives 30.35 ms.
float attackMs(float value) { return 99.5f * turned(value) + 0.5f; }
float releaseMs(float value) { return 1980.0f * turned(value) + 20.0f; }
float makeUpDb(float value) { return 24.0f * turned(value) - 12.0f; }
std::wstring ratioText(float value) { return formatWide(L"%1.1f:1", ratio(value)); }

namespace three {

enum Knob { Threshold, Ratio, Attack, Release, MakeUp, Crossover, KnobsOfBand };
// This is 2 * 6 + 5, the place of a crossover in the highest band. No band lies above that one, so
// the output gain takes the place.
constexpr int kOutput = 17;

float thresholdDb(float value) { return 6.0f - 26.0f * turned(value); }

std::wstring attackText(float value) {
    return formatWide(attackMs(value) < 1.0f ? L"%1.1fms" : L"%1.0fms", attackMs(value));
}
std::wstring releaseText(float value) { return formatWide(L"%1.0fms", releaseMs(value)); }

// clang-format off
constexpr ParamRow kControls[] = {
    knobRow("Low Threshold",  0.6f, text::decibels<6, -20>).inCard("Low"),
    knobRow("Low Ratio",      0.8f, ratioText).inCard("Low"),
    knobRow("Low Attack",     0.3f, attackText).inCard("Low"),
    knobRow("Low Release",    0.5f, releaseText).inCard("Low"),
    knobRow("Low Gain",       0.4f, text::decibels<-12, 12>).as(Control::CentredKnob).inCard("Low"),
    knobRow("Low Up To",      0.1f, text::wholeHertz<60, 1200>).inCard("Low"),
    knobRow("Mid Threshold",  0.8f, text::decibels<6, -20>).inCard("Mid"),
    knobRow("Mid Ratio",      0.2f, ratioText).inCard("Mid"),
    knobRow("Mid Attack",     0.1f, attackText).inCard("Mid"),
    knobRow("Mid Release",    0.4f, releaseText).inCard("Mid"),
    knobRow("Mid Gain",       0.6f, text::decibels<-12, 12>).as(Control::CentredKnob).inCard("Mid"),
    knobRow("Mid Up To",      0.3f, text::wholeHertz<1200, 6000>).inCard("Mid"),
    knobRow("High Threshold", 1.0f, text::decibels<6, -20>).inCard("High"),
    knobRow("High Ratio",     0.5f, ratioText).inCard("High"),
    knobRow("High Attack",    0.0f, attackText).inCard("High"),
    knobRow("High Release",   0.5f, releaseText).inCard("High"),
    knobRow("High Gain",      0.4f, text::decibels<-12, 12>).as(Control::CentredKnob).inCard("High"),
    knobRow("Output",         0.5f, text::decibels<-10, 10>).as(Control::CentredKnob),
};
constexpr MeterRow kMeters[] = {
    reductionMeter("Reduction", 0, "Low"), reductionMeter("Reduction", 1, "Mid"), reductionMeter("Reduction", 2, "High"),
};
// clang-format on

/// Lows, middle and highs, each with a soft knee.
class fxThreeBandComp final : public TextlessBeyond<MeteredFx<3>> {
public:
    fxThreeBandComp() : TextlessBeyond(kControls) { setDefaults(); }
    void onSampleRateChanged() override { applyAll(); }
    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    void apply(int param, float) override {
        // Must come before the division below, which would take 17 for a knob of band 2.
        if (param == kOutput) return m_output.set(dbToGain(20.0f * turned(value(param)) - 10.0f));
        // Parameter 8, for example, is knob 2 of band 1, its attack. The rider takes its settings
        // as a whole, so the other knobs of the band are read again as well.
        const int band = param / KnobsOfBand;
        const auto knob = [&](Knob one) { return turned(value(band * KnobsOfBand + one)); };
        const float threshold = thresholdDb(knob(Threshold));
        // The knee is half as wide as the threshold is far from 0 dB: 10 dB at -20 dB, 3 dB at 6
        // dB. It needs the absolute value because the threshold can be above 0 dB.
        m_bands.set(band,
                    {.thresholdDb = threshold,
                     .ratio = ratio(knob(Ratio)),
                     .attackSeconds = 0.001f * attackMs(knob(Attack)),
                     .releaseSeconds = 0.001f * releaseMs(knob(Release)),
                     .curve = PeakRider::Curve::Knee,
                     .kneeDb = 0.5f * std::abs(threshold)},
                    dbToGain(makeUpDb(knob(MakeUp))));
        // The two ranges meet at 1200 Hz and do not overlap, so the lower crossover can never pass
        // the upper one. That matters because the middle band is the difference of the two
        // low-passes.
        if (band == 0) m_bands.setCrossover(band, std::lerp(60.0f, 1200.0f, knob(Crossover)));
        if (band == 1) m_bands.setCrossover(band, std::lerp(1200.0f, 6000.0f, knob(Crossover)));
    }
    void run(std::span<float> block) noexcept override {
        m_bands.process(block);
        m_output.scale(block);
    }
    float reading(int32_t band) noexcept override {
        return std::clamp(m_bands.reductionDb(band), -20.0f, 0.0f);
    }

    BandCompressors m_bands{3};
    Glide m_output;
};

}  // namespace three

namespace four {

// Meter is no knob: its row is a spare, and its number serves as the id under which the gains are
// read.
enum Knob { Attack, Threshold, Release, Ratio, MakeUp, Crossover, Meter, Mute, Solo, KnobsOfBand };
constexpr int kBands = 4;
constexpr int kSelectedBand = kBands * KnobsOfBand;  // only stored, like the two gains behind it
constexpr const char* kCards[] = {"Band 1", "Band 2", "Band 3", "Band 4"};

std::wstring attackText(float value) { return formatWide(L"%1.1fms", attackMs(value)); }
std::wstring releaseText(float value) { return formatWide(L"%1.1fms", releaseMs(value)); }
/// This ends at 8, the ratio that is applied, and that the panel tells, at 10.
std::wstring ownRatioText(float value) { return formatWide(L"%1.1f:1", 7.0f * value + 1.0f); }

// clang-format off
constexpr ParamRow kBandControls[] = {
    {"Attack",    0.02f,  Control::Knob,        attackText},
    {"Threshold", 0.923f, Control::Knob,        text::decibels<-60, 0>},
    {"Release",   0.02f,  Control::Knob,        releaseText},
    ParamRow{"Ratio", 0.0f, Control::Knob,      ownRatioText}.shownAs(ratioText),
    {"Gain",      0.5f,   Control::CentredKnob, text::decibels<-12, 12>},
    textlessKnob("Up To", text::plainHertz).logSpan(20.0f, 15000.0f),
    kTextlessSpare,
    textlessSwitch("Mute"),
    textlessSwitch("Solo"),
};
// clang-format on
constexpr auto kControls = [] {
    std::array<ParamRow, kSelectedBand + 3> rows{};
    // Also covers the three rows behind the bands, which the loop does not reach.
    rows.fill(kTextlessSpare);
    for (int i = 0; i < kSelectedBand; ++i) {
        rows[i] = kBandControls[i % KnobsOfBand].inCard(kCards[i / KnobsOfBand]);
    }
    // The crossovers are rows 5, 14 and 23. They start in hertz, as apply hands their values to
    // the filters unchanged.
    rows[Crossover].start = 120.0f;
    rows[KnobsOfBand + Crossover].start = 1000.0f;
    rows[2 * KnobsOfBand + Crossover].start = 5000.0f;
    rows[(kBands - 1) * KnobsOfBand + Crossover] = kTextlessSpare;  // no band lies above it
    return rows;
}();

/// From a band at its highest make-up gain down.
constexpr MeterRow gainMeter(int band) { return {"Gain", Meter, -24, 12, kCards[band], band}; }
constexpr MeterRow kMeters[] = {gainMeter(0), gainMeter(1), gainMeter(2), gainMeter(3)};

/// Four bands with mute and solo. The crossovers are stored in hertz.
class fxMultiComp final : public TableFx {
public:
    fxMultiComp() : TableFx(kControls) { setDefaults(); }
    void onSampleRateChanged() override { applyAll(); }

    using TableFx::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        // The selection counts from 0, the text from 1.
        return index == kSelectedBand ? formatWide(L"Band %d", m_selected + 1)
                                      : TableFx::getParameterText(index);
    }

    std::span<const MeterRow> meterRows() const override { return kMeters; }
    /// The index of any band's meter gives the gains of all four, make-up included, in dB.
    int32_t realtimeDataSize(int32_t dataId) override {
        // True for 6, 15, 24 and 33. A negative id fails too, as its remainder is never positive.
        const bool isMeter = dataId < kSelectedBand && dataId % KnobsOfBand == Meter;
        return isMeter ? kBands * sizeof(float) : 0;
    }
    bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) override {
        std::array<float, kBands> gainsDb;
        // The size must match exactly, so a larger buffer is refused as well, and nothing is
        // written then.
        if (!buffer || bufferSize != sizeof gainsDb || realtimeDataSize(dataId) == 0) return false;
        for (int band = 0; band < kBands; ++band) {
            // A reduction of -6 dB with a make-up of 6 dB reads 0 dB. Mute and solo do not count
            // here: a silent band still shows its gain.
            gainsDb[band] = m_bands.reductionDb(band) + makeUpDb(knob(band, MakeUp));
        }
        // The caller's buffer may have any alignment, which memcpy allows and a write through a
        // float pointer does not.
        std::memcpy(buffer, gainsDb.data(), sizeof gainsDb);
        return true;
    }

private:
    float knob(int band, Knob one) const noexcept { return value(band * KnobsOfBand + one); }

    void apply(int param, float value) override {
        // Takes whole numbers from 0 to 3 only. At 2.5 or 5 the clamped floor differs from the
        // value, and the last selection stays.
        if (param == kSelectedBand && value == std::clamp(std::floor(value), 0.0f, 3.0f)) {
            m_selected = static_cast<int>(value);
        }
        if (param >= kSelectedBand) return;
        const int band = param / KnobsOfBand, which = param % KnobsOfBand;
        // Mute and solo of a band switch each other off. The inner call comes with 0, which passes
        // neither of these two tests, so it goes no deeper.
        if (which == Mute && value > 0.5f) setParameter(band * KnobsOfBand + Solo, 0.0f);
        if (which == Solo && value > 0.5f) setParameter(band * KnobsOfBand + Mute, 0.0f);
        // For the highest band this designs a filter that BandCompressors does not run.
        if (which == Crossover) m_bands.setCrossover(band, value);
        for (int each = 0; each < kBands; ++each) setBand(each);
    }

    bool isHeard(int band) const noexcept {
        bool hasSolo = false;
        for (int each = 0; each < kBands; ++each) hasSolo |= knob(each, Solo) > 0.5f;
        // One solo anywhere makes all mutes irrelevant: the bands with solo are heard, even
        // several at once, and the rest are silent.
        return hasSolo ? knob(band, Solo) > 0.5f : knob(band, Mute) <= 0.5f;
    }

    void setBand(int band) noexcept {
        // A silent band gets a gain of 0 but is not skipped, so its rider goes on following the
        // sound and its meter stays alive. The threshold runs from -60 to 0 dB; the start of 0.923
        // gives -4.6 dB.
        m_bands.set(band,
                    {.thresholdDb = 60.0f * turned(knob(band, Threshold)) - 60.0f,
                     .ratio = ratio(knob(band, Ratio)),
                     .attackSeconds = 0.001f * attackMs(knob(band, Attack)),
                     .releaseSeconds = 0.001f * releaseMs(knob(band, Release))},
                    isHeard(band) ? dbToGain(makeUpDb(knob(band, MakeUp))) : 0.0f);
    }

    void run(std::span<float> block) noexcept override { m_bands.process(block); }

    BandCompressors m_bands{kBands};
    int m_selected = 0;
};

}  // namespace four

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.ThreeBandComp", make<three::fxThreeBandComp>, Category::NG, "Triple Squeeze", "Compressor in three bands", Figure::Compressor},
    {"mastering.multiComp", make<four::fxMultiComp>, Category::NG, "Master Squeeze", "Compressor in four bands, with solo", Figure::Compressor},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> multibandCompressorEffects() { return kEffects; }
