#pragma once

#include "dsp/delay/DelayBPM.h"
#include "effects/frame/SteppedFx.h"
#include "effects/modulation/Unit.h"
#include "effects/modulation/WaveTable.h"

/// A stepped effect with a unit's table: m_sound always is what the knobs ask for.
template <class Sound>
class UnitFx : public SteppedFx {
public:
    std::wstring getParameterText(int32_t index) final {
        return followsTempo(index) ? m_bpm.getDivisionText(value(index))
                                   : TableFx::getParameterText(index);
    }
    std::wstring getParameterText(int32_t index, float value) final {
        return followsTempo(index) ? m_bpm.getDivisionText(value)
                                   : TableFx::getParameterText(index, value);
    }
    void reset() override {
        SteppedFx::reset();
        m_phase.clear();
    }

protected:
    /// `unit` outlives the effect: it is constexpr.
    explicit UnitFx(const Unit<Sound>& unit)
        : SteppedFx(unit.rows, unit.channels), m_sound(unit.sound), m_turns(unit.turns) {
        WaveTable::of(Lfo::Sine);  // draws the tables here, not on the audio thread
    }

    void apply(int param, float value) override {
        m_sound.*m_turns[param].field = m_turns[param].at(value);
    }

    /// Moves the LFO on by a step.
    void advancePhase(float hz) noexcept {
        m_phase.advance(std::min(50.0f, hz), kStepFrames / g_sampleRate.load());
    }
    double turns() const noexcept { return m_phase.turns(); }

    /// What the rate knob asks for, or the tempo.
    float lfoHz() noexcept {
        for (int i = 0; i < getParameterCount(); ++i) {
            if (followsTempo(i)) return 1.0f / m_bpm.getDelayTime(value(i), getTempo());
        }
        return m_sound.rateHz;
    }

    Sound m_sound;

private:
    bool followsTempo(int32_t index) const noexcept {
        if constexpr (requires { m_sound.sync; }) {
            return has(index) && m_sound.sync > 0.5f && m_turns[index].field == &Sound::rateHz;
        } else {
            return false;
        }
    }

    std::span<const Turn<Sound>> m_turns;
    Phase m_phase;
    DelayBPM m_bpm;
};
