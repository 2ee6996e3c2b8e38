#include "effects/families.h"
#include "effects/pitch/pitchRows.h"
#include "effects/pitch/treadles/SpliceShifter.h"
#include "effects/pitch/treadles/TreadlePedal.h"

namespace {

constexpr ParamRow kRows[] = {
    stopsRow("Interval", 0.5f, text::tenths, TreadlePedal::kStops).as(Control::SteppedKnob),
    knobRow("Level", 0.5f).startingAt(0.87f),
    knobRow("Mode", 1.0f).as(Control::Switch).shownAs(TreadlePedal::modeText),
    knobRow("Pitch", 0.5f).movedBy(kPitchPedal),
    knobRow("", 0.0f).as(Control::Hidden),
    knobRow("", 0.0f).as(Control::Hidden),
};

/// The pitch pedal that shifts by splicing. At the heel of the shifter the guitar is dry.
class fxWhammy final : public TreadlePedal {
public:
    fxWhammy() : TreadlePedal(kRows, {.treadle = 3, .mode = 2, .deepestEntry = 9}) {
        setDefaults();
    }

    void onSampleRateChanged() override { m_shifter.onSampleRateChanged(); }
    void reset() override {
        SteppedFx::reset();
        m_shifter.clear();
        m_heard = {};
    }

private:
    void plan() noexcept override {
        followTreadle();
        followPitch();
        const float fade = kStepFrames / (0.01f * g_sampleRate);
        const bool isDry = isAtHeel() && !isHarmony();
        m_engaged = std::clamp(m_engaged + (isDry ? -fade : fade), 0.0f, 1.0f);
        m_share.reach(m_engaged * m_shifter.exchange(m_heard, m_shifted));
        m_mix.set(isHarmony() ? 1.0f - level() : 0.0f, level());
        m_mix.plan();
    }

    /// Beyond the stops of the interval knob the pitch stays as it was.
    void followPitch() noexcept {
        // Crossing unison interrupts the shifter: an upward sweep stays a hair above it.
        constexpr float kHair = 0.001f;
        // SoundTouch loses or gains samples when the pitch leaps.
        constexpr float kMostInAStep = 1.0f;
        if (const Sweep* sweep = sweepAt(value(Interval))) {
            const bool rises = sweep->heel == 0.0f && sweep->toe > 0.0f;
            const float wanted = rises ? std::max(kHair, semitones(*sweep)) : semitones(*sweep);
            m_semitones =
                std::clamp(wanted, m_semitones - kMostInAStep, m_semitones + kMostInAStep);
        }
        m_shifter.setSemitones(m_semitones);
    }

    void play(std::span<float> sound, std::span<float>, int at) noexcept override {
        std::ranges::copy(sound, m_heard.begin() + at);
        for (int i = 0; i < std::ssize(sound); ++i) {
            const int frame = at + i;
            const float mixed =
                m_mix.dry.at(frame) * sound[i] + m_mix.wet.at(frame) * m_shifted[frame];
            sound[i] += m_share.at(frame) * (mixed - sound[i]);
        }
    }

    SpliceShifter m_shifter;
    StepBuffer m_heard = {}, m_shifted = {};
    float m_semitones = 0.0f;
    float m_engaged = 0.0f;  // 0 at the heel of the shifter
    Ramp m_share;
    MixGlide m_mix;
};

// Level: off the heel about as loud as on it, and a harmony keeps some of the dry sound.

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Whammy", make<fxWhammy>, Category::MOD, "Dive Bomb", "Pitch pedal, three octaves deep", Figure::PitchDive},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> divePedalEffects() { return kEffects; }
