/*
 * Compresses a filtered sound by a key that is a copy of that same sound, smoothed by an RMS
 * window if the detector knob asks for it. A change of any knob or of the sample rate goes through
 * apply, which reads the knobs afresh and sets each stage. In runPart the order of the copies
 * matters: each one keeps the sound as it is at that point, for the mix, the key or the meters.
 * The meters are followed while the sound runs and are turned into decibels when reading is
 * called.
 */
#include "dsp/delay/SwitchedDelay.h"
#include "dsp/envelopes/EnvelopeFollower.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/envelopes/RmsWindow.h"
#include "dsp/filters/FilterChain.h"
#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/dynamics/compressors/ReductionNeedle.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/rows.h"

namespace {

// clang-format off
enum Param {
    // These are row numbers of kControls, so both must keep the same order. HighPass is the row
    // "Low Cut" and LowPass the row "High Cut"; the hidden row at the end has no name here.
    Input, Threshold, Ratio, Attack, Release, MakeUp, Mix, Knee, LookAhead, Detector, HighPass, LowPass,
};
// clang-format on
enum Meter { InputMeter, ReductionMeter, OutputMeter };

float gainDb(float value) { return 40.0f * turned(value) - 20.0f; }
/// The first 20 dB take two thirds of the way.
float thresholdDb(float value) {
    const float knob = turned(value);
    // Both slopes meet at -20 dB: 0.33 gives -10 dB, 0.83 gives -30 dB and 1 gives -40 dB.
    // Subtracting from 0.0f keeps the start at plus zero; a bare minus would make it minus zero,
    // which prints as "-0dB".
    return knob < 0.66f ? 0.0f - 20.0f * knob / 0.66f : -20.0f - 20.0f * (knob - 0.66f) / 0.34f;
}
float ratio(float value) { return 19.0f * tapered(value) + 1.0f; }
float attackMs(float value) {
    // The lower half climbs from 0.02 ms to just under 1 ms along the taper. The upper half is a
    // straight line from 1 to 30 ms, so 0.75 gives 15.5 ms.
    return value <= 0.5f ? 0.98f * tapered(2.0f * value) + 0.02f
                         : 58.0f * (turned(value) - 0.5f) + 1.0f;
}
// The taper stops short of 1; these two reach their round ends.
float releaseMs(float value) {
    const float ms = 1050.0f * tapered(value) + 50.0f;
    // From a taper of about 0.998 on, which is 1098 ms, the time jumps to the round end.
    return ms < 1098.0f ? ms : 1100.0f;
}
float lowPassHz(float value) {
    const float hz = 9000.0f * tapered(value) + 1000.0f;
    return hz < 9950.0f ? hz : 10000.0f;
}

std::wstring inputText(float value) { return formatWide(L"%1.0fdB", gainDb(value)); }
std::wstring thresholdText(float value) { return formatWide(L"%1.0fdB", thresholdDb(value)); }
std::wstring ratioText(float value) { return formatWide(L"%1.1f:1", ratio(value)); }
std::wstring attackText(float value) {
    const float ms = attackMs(value);
    return formatWide(ms < 1.0f ? L"%1.2fms" : ms < 10.0f ? L"%1.1fms" : L"%1.0fms", ms);
}
std::wstring releaseText(float value) { return formatWide(L"%1.0fms", releaseMs(value)); }
std::wstring lookAheadText(float value) { return value < 0.5f ? L"OFF" : L"ON"; }
std::wstring detectorText(float value) { return value > 0.5f ? L"RMS" : L"PEAK"; }
std::wstring lowPassText(float value) { return formatWide(L"%1.0fHz", lowPassHz(value)); }

// clang-format off
constexpr ParamRow kControls[] = {
    knobRow("Input",        0.5f,  inputText).as(Control::CentredKnob),
    knobRow("Threshold",    0.66f, thresholdText),
    knobRow("Ratio",        0.4f,  ratioText),
    knobRow("Attack",       0.25f, attackText),
    knobRow("Release",      0.5f,  releaseText),
    knobRow("Make-up",      0.6f,  text::decibels<-20, 20>).as(Control::CentredKnob),
    knobRow("Mix",          1.0f,  text::percent),
    knobRow("Knee",         0.5f),
    switchRow("Look Ahead", 0.0f,  lookAheadText),
    switchRow("Detector",   0.0f,  detectorText).withNames(),
    knobRow("Low Cut",      0.0f,  text::wholeHertz<20, 150>),
    knobRow("High Cut",     1.0f,  lowPassText),
    {"Spare", 0.0f, Control::Hidden},
};
constexpr MeterRow kMeters[] = {
    vuMeter("Input", InputMeter), reductionMeter("Reduction", ReductionMeter), vuMeter("Output", OutputMeter),
};
// clang-format on

/// A compressor with everything: filters, a peak or RMS detector, a soft knee, look-ahead, mix.
class FxAdvComp final : public MeteredFx<3> {
public:
    FxAdvComp() : MeteredFx(kControls) {
        for (EnvelopeFollower* meter : {&m_inputMeter, &m_outputMeter}) {
            meter->setAttack(0.5f);
            meter->setRelease(750.0f);
            meter->setMinAttackStep(0.04f);
        }
        setDefaults();
        onSampleRateChanged();
    }
    void onSampleRateChanged() override {
        // A window of 10 ms, which is 480 samples at 48 kHz.
        m_rms.resize(toInt(g_sampleRate / 100.0));
        m_delay.resize(0.001f);
        m_inputMeter.setSampleRate(g_sampleRate);
        m_outputMeter.setSampleRate(g_sampleRate);
        // The index does not matter, as apply reads the knobs itself. This one call computes the
        // filters and the look-ahead again for the new rate.
        apply(0, value(0));
    }
    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    static constexpr std::size_t kLongest = SwitchedDelay::kLongest;
    using Part = std::array<float, kLongest>;

    void apply(int, float) override {
        const float threshold = thresholdDb(value(Threshold)), mix = turned(value(Mix));
        // The knee grows with the depth of the threshold: at -20 dB a knob of 0.5 makes it 10 dB
        // wide, and at 0 dB there is none. As the threshold is never above 0 dB, the width is
        // never negative.
        m_rider.set({.thresholdDb = threshold,
                     .ratio = ratio(value(Ratio)),
                     .attackSeconds = 0.001f * attackMs(value(Attack)),
                     .releaseSeconds = 0.001f * releaseMs(value(Release)),
                     .curve = PeakRider::Curve::Knee,
                     .kneeDb = -threshold * turned(value(Knee))});
        m_filters.set(std::array{
            FilterRow{biquad::highPass, 0.0f, 130.0f * turned(value(HighPass)) + 20.0f, 0.7f},
            FilterRow{biquad::lowPass, 0.0f, lowPassHz(value(LowPass)), 0.7f}});
        m_input.set(dbToGain(gainDb(value(Input))));
        m_hearsRms.choose(value(Detector) > 0.5f);

        // With look-ahead the dry sound must be as late as the compressed one.
        const bool looksAhead = value(LookAhead) >= 0.5f;
        // One sample less than a millisecond: 47 at 48 kHz.
        m_delay.setDelay(looksAhead ? toInt(g_sampleRate / 1000.0) - 1 : 0);
        // Of the two dry paths one is silent at any setting. Without look-ahead the dry share
        // comes from the untouched copy through m_mix, with it from the delayed copy through
        // m_delayedDry. The make-up gain goes on the compressed share alone, so a mix of 0.7 gives
        // 0.7 times the make-up gain and 0.3 of dry sound.
        m_mix.set(looksAhead ? 0.0f : 1.0f - mix, mix * dbToGain(gainDb(value(MakeUp))));
        m_delayedDry.set(looksAhead ? 1.0f - mix : 0.0f);
    }

    void run(std::span<float> block) noexcept override {
        inParts<kLongest>(block, [this](std::span<float> part) { runPart(part); });
    }

    void runPart(std::span<float> sound) noexcept {
        Part dry, gained, key, delayed;
        // Taken before the input gain, so the Input knob leaves this dry sound as it is.
        std::ranges::copy(sound, dry.begin());
        m_input.scale(sound);
        // For the input meter, which shows the sound behind the Input knob but in front of the
        // filters.
        std::ranges::copy(sound, gained.begin());
        m_filters.process(sound);

        // The key is a copy, so that the RMS window changes what the rider hears and not what is
        // played. It is taken before the delay: with look-ahead the rider therefore hears a peak
        // before that peak reaches it in the sound.
        std::ranges::copy(sound, key.begin());
        m_hearsRms.process({key.data(), sound.size()}, [this](bool isRms, auto&, auto heard) {
            // For the peak detector the key stays as it was copied.
            if (isRms) m_rms.process(heard);
        });
        m_delay.process(sound);
        // Must come before the rider, which works in place and would leave no uncompressed sound
        // to copy.
        std::ranges::copy(sound, delayed.begin());
        m_rider.process(sound, key.data());

        m_mix.process(sound, dry.data());
        m_delayedDry.addTo(sound, delayed.data());
        measure(gained.data(), sound);
    }

    void measure(const float* in, std::span<const float> out) noexcept {
        EnvelopeFollower input = m_inputMeter, output = m_outputMeter;  // in registers
        for (const float sample : out) {
            input.processSample(*in++);
            output.processSample(sample);
        }
        // The loop has moved the local copies only. Without writing them back, each part would
        // start from the old envelopes again.
        m_inputMeter = input;
        m_outputMeter = output;
    }

    float reading(int32_t dataId) noexcept override {
        if (dataId == ReductionMeter) {
            // Each call moves the needle, so its speed depends on how often it is read: from 0 dB
            // and with a steady -10 dB it shows -6 dB, then -8.4 dB. The clamp limits what is
            // returned, not where the needle itself stands.
            return std::clamp(m_needle.read(m_rider.reductionDb()), -20.0f, 0.0f);
        }
        const EnvelopeFollower& meter = dataId == InputMeter ? m_inputMeter : m_outputMeter;
        return onVuScale(gainToDb(meter.getEnvelope()));
    }

    Glide m_input{0.03f};  // slow enough for the detector to keep up
    Glide m_delayedDry;
    MixGlide m_mix;
    FilterChain<2> m_filters;
    Crossfade<bool> m_hearsRms;
    RmsWindow m_rms;
    SwitchedDelay m_delay;
    PeakRider m_rider;
    EnvelopeFollower m_inputMeter, m_outputMeter;
    ReductionNeedle m_needle;
};

constexpr EffectEntry kEffects[] = {
    {"Ulvo2.AdvComp", make<FxAdvComp>, Category::NG, "Fine Squeeze",
     "Compressor with soft knee and look-ahead", Figure::Compressor},
};

}  // namespace

std::span<const EffectEntry> advancedCompressorEffects() { return kEffects; }
