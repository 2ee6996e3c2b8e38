#include "effects/modulation/gain/RingModulator.h"

#include <cmath>

#include "dsp/math/sine.h"

RingModulator::RingModulator(const RingUnit& unit) : UnitFx(unit) { setDefaults(); }

void RingModulator::reset() {
    UnitFx::reset();
    m_turns = 0.0;
    m_square = 0.0f;
}

void RingModulator::apply(int param, float value) {
    UnitFx::apply(param, value);
    m_octaves.set(m_sound.octaves);
    m_carrierHz.set(m_sound.carrierHz);
    // A sine has half the power of 1.
    m_mix.set(cosineOfTurns(0.25f * m_sound.mix), 1.41421f * sineOfTurns(0.25f * m_sound.mix));
}

void RingModulator::plan() noexcept {
    advancePhase(m_sound.rateHz);
    m_octaves.plan();
    m_carrierHz.plan();
    m_mix.plan();
    const float wave = WaveTable::of(static_cast<Lfo::Waveform>(m_sound.shape)).at(turns());
    const float hz = m_carrierHz.value() * std::exp2(m_octaves.value() * wave);
    m_step.reach(std::min(0.45f, hz / g_sampleRate));
}

/// The sine is clipped softly, the more so the higher it is, lest its edges alias. A low-pass at
/// three times its pitch rounds the corners. It has about the power of the sine.
float RingModulator::roundedSquare(float sine, float step) noexcept {
    const float softness = std::min(1.0f, 0.08f + 8.0f * step);
    const float clipped =
        sine * (0.77f + 0.65f * softness) / std::sqrt(sine * sine + softness * softness);
    const float corner = 3.0f * 6.2831853f * step;
    return m_square += corner / (1.0f + corner) * (clipped - m_square);
}

void RingModulator::play(std::span<float> block, std::span<float>, int at) noexcept {
    for (float& sample : block) {
        m_turns += m_step.at(at);
        if (m_turns >= 1.0) m_turns -= 1.0;
        const float sine = sineOfTurns(static_cast<float>(m_turns));
        const float carrier = m_sound.isSquare ? roundedSquare(sine, m_step.at(at)) : sine;
        sample *= m_mix.dry.at(at) + m_mix.wet.at(at) * carrier;
        ++at;
    }
}
