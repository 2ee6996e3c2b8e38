/*
 * Adds a plain spring sound to one or two channels, which keep their dry sound at full level. Each
 * channel is first emphasised into a copy of its own; the middle of the copies feeds one set of
 * echoes, while each copy runs through its own channel of the reverberator. reverberate() joins
 * the two paths, and play() adds the result at the gliding level that plan() moves on.
 */
#include "dsp/envelopes/Glide.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/fades/StepSound.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/FiltOnePole.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/rows.h"
#include "effects/reverb/tanks/EarlyReflections.h"
#include "effects/reverb/tanks/revmodel.h"

namespace {

// In the order of kRows, as apply() is handed the index of a row. The hidden fourth row has no
// name here and changes nothing.
enum Param { Decay, Level, Tone };

constexpr ParamRow kRows[] = {
    knobRow("Decay", 0.4f),
    knobRow("Level", 0.4f),
    knobRow("Tone", 0.6f),
    knobRow("", 0.0f).as(Control::Hidden),
};

/// A reverberator that hears mostly treble, and six short echoes that ring like a spring.
class fxFreeverbSpring final : public SteppedFx {
public:
    fxFreeverbSpring() : SteppedFx(kRows, 2) {
        m_echoes.setTaps(EarlyReflections::kUsual);
        m_reverb.setDamp(0.05f);
        m_reverb.setWet(0.999f);
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        m_reverb.setRate(static_cast<int32_t>(g_sampleRate));
        for (Side& side : m_sides) {
            side.emphasis.designPeaking(15.0f, 3550.0f, 0.19f);
            side.lowShelf.designLowShelf(-6.0f, 1100.0f, 2.0f);
            side.highShelf.designHighShelf(-20.0f, 6000.0f, 2.0f);
        }
        // The tone cutoff is set nowhere but in apply(), so it has to be applied again for the new
        // rate.
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        m_echoes.clear();
        m_reverb.clear();
    }

private:
    struct Side {
        FiltBiquad emphasis, lowShelf, highShelf;
        FiltOnePole tone;
    };

    void apply(int param, float given) override {
        constexpr float kInputGain = 0.17f;  // all is linear, so it may stand at the end
        const float knob = turned(given);
        switch (param) {
            case Decay: return m_reverb.setRoomSize(0.16f * knob + 0.8f);
            // A turned knob of 0.4 gives 0.5 * 0.4 * 0.17 = 0.034.
            case Level: return m_level.set(0.5f * knob * kInputGain);
            case Tone:
                for (Side& side : m_sides) {
                    // The cutoff is 500 Hz where the taper gives 0, and 6 kHz where it gives 1.
                    side.tone.setLowPassCutoff(5500.0f * KnobTaper::gainAt(0, knob) + 500.0f);
                }
                return;
        }
    }
    void plan() noexcept override { m_level.plan(); }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        StepSound wet[] = {StepSound(left.size()), StepSound(right.size())};
        m_sides[0].emphasis.process(left.data(), wet[0].data(), wet[0].frames());
        m_sides[1].emphasis.process(right.data(), wet[1].data(), wet[1].frames());
        StepSound echoes = StepSound::middleOf(wet[0], wet[1]);
        // Chosen anew at each step, because only the step tells whether there is a right channel.
        m_echoes.setFeedback(right.empty() ? 0.35f : 0.34f);
        m_echoes.process(echoes, echoes);
        for (std::size_t c = 0; c < (right.empty() ? 1 : 2); ++c) {
            reverberate(c, wet[c], echoes);
            addScaled(c == 0 ? left : right, wet[c].data(), m_level, at);
        }
    }
    void reverberate(std::size_t c, StepSound& sound, const StepSound& echoes) noexcept {
        Side& side = m_sides[c];
        m_reverb.processChannel(c, sound.data(), sound.data(), sound.frames());
        side.lowShelf.process(sound.data(), sound.data(), sound.frames());
        // The echoes skip the reverberator and the low shelf, but the high shelf and the tone act
        // on both. They are only read here, as the second channel needs the same ones.
        std::ranges::transform(sound, echoes, sound.begin(), std::plus());
        side.highShelf.process(sound.data(), sound.data(), sound.frames());
        side.tone.process(sound.data(), sound.data(), sound.frames());
    }

    std::array<Side, 2> m_sides;
    EarlyReflections m_echoes;
    revmodel m_reverb;
    Glide m_level;
};

constexpr EffectEntry kEffects[] = {
    {"SpringReverb", make<fxFreeverbSpring>, Category::RVB, "Tin Coil", "Reverb, spring, plain",
     Figure::Spring},
};

}  // namespace

std::span<const EffectEntry> plainSpringEffects() { return kEffects; }
