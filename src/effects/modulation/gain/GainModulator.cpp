#include "effects/modulation/gain/GainModulator.h"

#include <cmath>

#include "dsp/math/gain.h"
#include "dsp/math/sine.h"

namespace {
constexpr float kTonePivotHz = 700.0f;
constexpr float kToneDb = 8.0f;
constexpr float kRatios[] = {1.0f, 2.0f, 3.0f, 4.0f};

/// Bends the time, so that a sine climbs for `rise` of its period and falls for the rest. Its
/// valley stays where it is, at three quarters.
double lopsided(double turns, double rise) noexcept {
    const double way = turns + 0.25 - std::floor(turns + 0.25);
    return 0.75 + 0.5 * (way < rise ? way / rise : 1.0 + (way - rise) / (1.0 - rise));
}

}  // namespace

GainModulator::GainModulator(const TremoloUnit& unit) : UnitFx(unit) {
    onSampleRateChanged();
    setDefaults();
}

void GainModulator::onSampleRateChanged() {
    for (Side& side : m_sides) side.lows.setLowPassCutoff(kTonePivotHz);
    reset();
}

void GainModulator::reset() {
    UnitFx::reset();
    for (Side& side : m_sides) side.lows.clear();
}

void GainModulator::apply(int param, float value) {
    UnitFx::apply(param, value);
    m_depth.set(m_sound.depth * m_sound.mix);
    m_lowGain.set(m_sound.level * dbToGain(-kToneDb * m_sound.tone));
    m_highGain.set(m_sound.level * dbToGain(kToneDb * m_sound.tone));
}

void GainModulator::plan() noexcept {
    advancePhase(lfoHz() * kRatios[static_cast<std::size_t>(m_sound.ratio)]);
    for (Glide* glide : {&m_depth, &m_lowGain, &m_highGain}) glide->plan();
    const float depth = m_depth.value();
    const WaveTable& table = WaveTable::of(static_cast<Lfo::Waveform>(m_sound.shape));
    // A sine of this depth leaves so much of the power.
    const float asLoud = 1.0f / std::sqrt(1.0f - depth + 0.375f * depth * depth);
    for (std::size_t i = 0; i < m_sides.size(); ++i) {
        Side& side = m_sides[i];
        const float wave =
            table.at(lopsided(turns() + (i == 0 ? 0.0 : m_sound.apart), m_sound.rise));
        side.wave += 0.4f * (wave - side.wave);  // edges of 2 ms: a pulse must not click
        if (m_sound.pans > 0.5f) {
            // A quarter of a turn from side to side: the power of both together stays.
            const float place = 0.125f * (1.0f + depth * side.wave);
            side.gain.reach(1.41421f * (i == 0 ? cosineOfTurns(place) : sineOfTurns(place)));
        } else {
            const float valley = 0.5f - 0.5f * side.wave;
            const float shade = m_sound.lamp > 0.5f ? valley * (2.0f - valley) : valley;
            side.gain.reach(asLoud * (1.0f - depth * shade));
        }
    }
}

void GainModulator::play(std::span<float> left, std::span<float> right, int at) noexcept {
    playSide(m_sides[0], left, at);
    if (!right.empty()) playSide(m_sides[1], right, at);
}

void GainModulator::playSide(Side& side, std::span<float> block, int at) noexcept {
    std::array<float, kStepFrames> lows;
    side.lows.process(block.data(), lows.data(), static_cast<int>(block.size()));
    for (std::size_t i = 0; i < block.size(); ++i) {
        const int frame = at + static_cast<int>(i);
        const float toned =
            m_highGain.at(frame) * (block[i] - lows[i]) + m_lowGain.at(frame) * lows[i];
        block[i] = side.gain.at(frame) * toned;
    }
}
