/*
 * Sends each block through an input gain, a circuit of filters and a tube, a compressor and an
 * output gain, then measures it for the meter. The circuit is a table of stages that name their
 * controls by the labels in kControls, so a label changed in one table must change in the other. A
 * turned knob goes through apply(), which updates the circuit and sets the gains and the
 * compressor anew; a new sample rate sets everything again.
 */
#include "dsp/envelopes/PeakMeter.h"
#include "effects/circuit/Circuit.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"

namespace {

using namespace stage;

enum Param { Bass, Middle, Treble, Pad, Polarity, Level, Gain, Compress, Brilliance, LowCut };

std::wstring padText(float value) { return value < 0.5f ? L"OFF" : L"-20dB"; }
std::wstring polarityText(float value) { return value < 0.5f ? L"Normal" : L"Inverse"; }
std::wstring lowCutText(float value) {
    return value > 0.66f ? L"Flat" : value > 0.33f ? L"Low-mid-cut" : L"Low-cut";
}
float lowCutHz(float value) { return value > 0.66f ? 20.0f : 200.0f; }
// Only the middle setting gets the higher Q: Low-cut and Low-mid-cut share 200 Hz and differ in
// this alone.
float lowCutQ(float value) { return value > 0.66f || value < 0.33f ? 0.7f : 2.0f; }

// clang-format off
constexpr ParamRow kControls[] = {
    centredRow("Bass"), centredRow("Middle"), centredRow("Treble"),
    switchRow("Pad",      0.0f, padText).shownAs([](float value) -> std::wstring { return value < 0.5f ? L"Off" : L"-20dB"; }),
    switchRow("Polarity", 0.0f, polarityText).withNames(),
    centredRow("Level"),
    {"Gain",       0.6f},
    {"Compress",   0.0f},
    {"Brilliance", 0.0f},
    choiceRow("Low Cut", 0.0f, lowCutText, kThreeStops),
    {"Spare",      0.0f, Control::Hidden},
};
constexpr Stage kStages[] = {
    highShelf(range("Brilliance", 0, 6), 1500, 2),
    taper(3, "Gain"),
    dcPole(0.997f),
    powerTube(1.4125375f, 0.2f),
    dcPole(0.997f),
    highPass(map("Low Cut", lowCutHz), map("Low Cut", lowCutQ)),
    lowShelf(range("Bass", -12, 12), 100, 4),
    peak(range("Middle", -12, 12), 400, 0.7),
    highShelf(range("Treble", -12, 12), 2000, 4),
};
// clang-format on
constexpr CircuitDesign kCircuit = {kControls, kStages};
constexpr MeterRow kMeters[] = {vuMeter("Output", 0)};

/// The input stage for the pickup of an acoustic guitar: a tube, tone controls and a compressor.
class FxAcousticPreamp final : public MeteredFx<1> {
public:
    FxAcousticPreamp() : MeteredFx(kControls), m_circuit(kCircuit) {
        setDefaults();
        // Comes second, as the circuit is worked out from the values that setDefaults() put in
        // place.
        onSampleRateChanged();
    }
    void onSampleRateChanged() override {
        m_circuit.onSampleRateChanged(values());
        applyAll();
    }
    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    void apply(int param, float) override {
        m_circuit.turn(param, values());
        // Pad and polarity share one factor: both on give -0.1, that is 20 dB less and turned
        // over.
        m_input.set((value(Pad) < 0.5f ? 1.0f : 0.1f) * (value(Polarity) < 0.5f ? 1.0f : -1.0f));
        const float compress = turned(value(Compress));
        // At 0 the ratio is 1, so nothing is compressed whatever the threshold; fully turned up it
        // is 5 above -25 dB.
        m_rider.set({.thresholdDb = 6.0f - 31.0f * compress,
                     .ratio = 4.0f * compress + 1.0f,
                     .attackSeconds = 0.1f,
                     .releaseSeconds = 0.5f});
        m_level.set(dbToGain(24.0f * turned(value(Level)) - 12.0f));
    }
    void run(std::span<float> block) noexcept override {
        // The pad comes before the tube, so it also lowers how hard that is driven; the level
        // comes after the compressor and so does not change how much it compresses.
        m_input.scale(block);
        m_circuit.run(block);
        m_rider.process(block);
        m_level.scale(block);
        m_meter.process(block);
    }
    float reading(int32_t) noexcept override { return onVuScale(m_meter.db()); }

    Glide m_input;
    Circuit m_circuit;
    PeakRider m_rider;
    Glide m_level;
    PeakMeter m_meter;
};

// clang-format off
constexpr EffectEntry kPreamp = {"Ulvo2.AcousticPreamp", make<FxAcousticPreamp>, Category::NG, "Wood Preamp", "Preamp for acoustic guitars", Figure::Boost};
// clang-format on
constexpr EffectEntry kEffects[] = {kPreamp, alsoAs("VANTLE.AcousticPreamp", kPreamp)};

}  // namespace

std::span<const EffectEntry> acousticPreampEffects() { return kEffects; }
