#include "effects/families.h"
#include "effects/pitch/PitchVoice.h"
#include "effects/pitch/pitchRows.h"
#include "effects/pitch/treadles/TreadlePedal.h"

namespace {

constexpr ParamRow kRows[] = {
    choiceRow("Interval", 0.5f, text::tenths, TreadlePedal::kStops).as(Control::SteppedKnob),
    knobRow("Level", 0.5f).startingAt(0.75f),
    knobRow("Pitch", 0.0f).movedBy(kPitchPedal),
    switchRow("Mode", 1.0f, TreadlePedal::modeText).withNames(),
};

/// The pitch pedal that shifts with the phase vocoder.
class fxDigitechWhammy final : public TreadlePedal {
public:
    fxDigitechWhammy() : TreadlePedal(kRows, {.treadle = 2, .mode = 3, .deepestEntry = 8}) {
        setDefaults();
    }

    std::wstring getParameterText(int32_t index) override {
        return getParameterText(index, getParameter(index));
    }
    std::wstring getParameterText(int32_t index, float value) override {
        return index == Interval ? panelText(index, value)
                                 : TableFx::getParameterText(index, value);
    }
    ParameterRange getParameterRange(int32_t index) override {
        return index == Interval ? ParameterRange{1, {kStops, kStops + sweeps().size()}}
                                 : TableFx::getParameterRange(index);
    }

    void onSampleRateChanged() override { reset(); }
    /// The note that the engine still holds is not heard when the pedal comes on again.
    void reset() override {
        SteppedFx::reset();
        m_engine.reset();
    }

private:
    void plan() noexcept override {
        followTreadle();
        const Sweep* sweep = sweepAt(value(Interval));
        m_engine.setPitchShift(semitones(sweep ? *sweep : sweeps()[8]));
        m_mix.set(isHarmony() ? 1.0f - level() : 0.0f, PitchVoice::kMakeUpGain * level());
        m_mix.plan();
    }

    void play(std::span<float> sound, std::span<float>, int at) noexcept override {
        StepBuffer shifted;
        m_engine.process(sound.data(), shifted.data(), static_cast<int>(sound.size()));
        m_mix.add(sound, shifted.data(), at);
    }

    PitchEngine m_engine{PitchEngine::Harmonic};
    MixGlide m_mix;
};

// Level: a harmony is heard beside the dry sound, and both modes are as loud as the guitar.

// clang-format off
constexpr EffectEntry kGlideEntry = startingLouder(4, {"Ulvo2.DigitechWhammy", make<fxDigitechWhammy>, Category::MOD, "Sky Hook", "Pitch pedal, smooth and glassy", Figure::PitchSweep});
constexpr EffectEntry kEffects[] = {
    kGlideEntry, alsoAs("VANTLE.DigitechWhammy", kGlideEntry),
};
// clang-format on

}  // namespace

std::span<const EffectEntry> glidePedalEffects() { return kEffects; }
