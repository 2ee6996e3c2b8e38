/*
 * Colours the sound with tube, tone filter and shelves, in that order, and adds a reverb of the
 * result. Each channel has its own filters, while one room serves both and keeps them apart by
 * channel number. plan() must run once before the parts of a step are played, as the drive and the
 * reverb level are ramps read at `at`.
 */
#include "dsp/fades/StepSound.h"
#include "effects/delay/modules/moduleLaws.h"
#include "effects/delay/modules/moduleParts.h"
#include "effects/families.h"
#include "effects/frame/SteppedFx.h"
#include "effects/reverb/tanks/revmodel.h"

namespace {

// The order must match kRows, because these numbers pick the rows.
enum Param { Tube, Drive, Tone, Treble, Bass, Reverb, Size };

constexpr ParamRow kRows[] = {
    {"Tube", 0.0f, Control::Switch, moduleDriveText},
    knobRow("Drive", 0.0f),
    knobRow("Tone", 0.0f),
    {"Treble", 0.5f, Control::CentredKnob, moduleShelfText},
    {"Bass", 0.5f, Control::CentredKnob, moduleShelfText},
    knobRow("Reverb", 0.25f),
    knobRow("Size", 0.5f),
};

/// The colours of a delay module without its echo, and a reverb behind them.
class fxOlvexDelayToneStage final : public SteppedFx {
public:
    fxOlvexDelayToneStage() : SteppedFx(kRows, 2) {
        // The room's own wet level stays fixed; the Reverb knob works through m_reverb, which
        // glides.
        m_room.setWet(0.7f);
        onSampleRateChanged();
        setDefaults();
    }
    void onSampleRateChanged() override {
        for (Side& side : m_sides) side.drive.onSampleRateChanged();
        m_room.setRate(static_cast<int32_t>(g_sampleRate));
        // The cutoffs and shelves are designed for a rate, so they are all set again.
        applyAll();
    }
    void reset() override {
        SteppedFx::reset();
        for (Side& side : m_sides) side.drive.clear();
        m_room.clear();
    }

private:
    struct Side {
        ModuleDrive drive;
        FiltOnePole tone;
        ModuleShelves shelves;
    };

    // Whichever knob moved, everything is set anew, so the arguments aren't needed.
    void apply(int, float) override {
        const auto knob = [this](Param which) { return turned(value(which)); };
        for (Side& side : m_sides) {
            side.drive.setOn(knob(Tube) > 0.5f);
            // There is no level knob here, so its law stands at 0, which is -6 dB. The Drive knob
            // thus spans -6 to +3 dB.
            side.drive.setGain(moduleDriveLevel(0.0f) * moduleDriveAmount(knob(Drive)));
            side.tone.setLowPassCutoff(moduleToneHz(knob(Tone)));
            side.shelves.design(knob(Treble), knob(Bass));
        }
        m_reverb.set(knob(Reverb));
        // Runs from 0.2 to 0.95, with 0.575 in the middle.
        m_room.setRoomSize(0.2f + 0.75f * knob(Size));
    }
    void plan() noexcept override {
        for (Side& side : m_sides) side.drive.plan();
        m_reverb.plan();
    }
    void play(std::span<float> left, std::span<float> right, int at) noexcept override {
        playSide(0, left, at);
        if (!right.empty()) playSide(1, right, at);
    }
    void playSide(std::size_t c, std::span<float> sound, int at) noexcept {
        // The reverb needs a buffer of its own, since the coloured sound is both its input and the
        // dry part of the sum.
        StepSound wet(sound.size());
        m_sides[c].drive.process(sound, at);
        m_sides[c].tone.process(sound.data(), sound.data(), wet.frames());
        m_sides[c].shelves.process(sound);
        m_room.processChannel(c, sound.data(), wet.data(), wet.frames());
        addScaled(sound, wet.data(), m_reverb, at);
    }

    std::array<Side, 2> m_sides;
    revmodel m_room;
    Glide m_reverb;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"OlvexDelay.ToneStage", make<fxOlvexDelayToneStage>, Category::DLY, "Tone Stage", "Tone, tube and reverb", Figure::Reverb, false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> toneStageEffects() { return kEffects; }
