/*
 * Runs a mono phaser on a row of first-order all-pass stages, computed in pairs. apply() turns the
 * settings into glide targets, plan() moves the sweep on by one step and aims the coefficients,
 * and play() runs the samples along those ramps. Each number of pairs has its own filter state,
 * held by the crossfade.
 */
#include "effects/modulation/phase/AllpassPhaser.h"

#include <cmath>
#include <numbers>

#include "dsp/math/sine.h"

// setDefaults() waits until UnitFx is built, because a virtual call from the base's constructor
// wouldn't reach this class.
AllpassPhaser::AllpassPhaser(const PhaserUnit& unit) : UnitFx(unit) { setDefaults(); }

void AllpassPhaser::reset() {
    UnitFx::reset();
    m_rows.clear();
}

void AllpassPhaser::apply(int param, float value) {
    UnitFx::apply(param, value);
    m_rows.choose(static_cast<int>(m_sound.pairs));
    m_octaves.set(m_sound.octaves);
    m_middleHz.set(m_sound.middleHz);
    m_feedback.set(m_sound.feedback);
    const float quarter = 0.25f * m_sound.mix;
    // Feedback raises the average power of the wet sound by 1 / (1 - f * f), and this root takes
    // it back: 0.8 at a feedback of 0.6. The feedback has to stay within -1 to 1, or the root has
    // no value.
    const float calm = std::sqrt(1.0f - m_sound.feedback * m_sound.feedback);
    m_mix.set(m_sound.level * cosineOfTurns(quarter), m_sound.level * calm * sineOfTurns(quarter));
}

/// Where the sweep is, from -1 to 1.
float AllpassPhaser::sweep() noexcept {
    const float wave = WaveTable::of(static_cast<Lfo::Waveform>(m_sound.shape)).at(turns());
    if (m_sound.lamp < 0.5f) return wave;
    // The power goes with the square of the voltage. The cells see a fading lamp longer.
    const float power = 0.25f * (1.0f + wave) * (1.0f + wave);
    const float seconds = power > m_lamp ? m_sound.glowSeconds : m_sound.fadeSeconds;
    // The limit of 1 keeps a very short time from overshooting the target.
    m_lamp += (power - m_lamp) * std::min(1.0f, kStepFrames / (seconds * g_sampleRate));
    // The root undoes the square, so a settled lamp returns the wave itself: 0 gives a power of
    // 0.25, a root of 0.5 and 0 again. What remains of the lamp is its lag.
    return 2.0f * std::sqrt(m_lamp) - 1.0f;
}

// Calls sweep() just once, since each call also moves the lamp on by a step.
void AllpassPhaser::plan() noexcept {
    advancePhase(lfoHz());
    for (Glide* glide : {&m_octaves, &m_middleHz, &m_feedback}) glide->plan();
    m_mix.plan();
    // With 600 Hz and 1.5 octaves the sweep runs from about 212 to 1697 Hz.
    const float hz = m_middleHz.value() * std::exp2(m_octaves.value() * sweep());
    // The tangent below grows without bound towards half the sample rate, so the stages stop short
    // of it.
    const float mostHz = 0.45f * g_sampleRate;
    for (std::size_t i = 0; i < m_coefficients.size(); ++i) {
        // Neighbours with equal spread share one result; a plain phaser thus needs a single
        // tangent per step.
        if (i > 0 && m_sound.spread[i] == m_sound.spread[i - 1]) {
            m_coefficients[i] = m_coefficients[i - 1];
            continue;
        }
        const float at = std::min(hz * m_sound.spread[i], mostHz);
        const float t = std::tan(std::numbers::pi_v<float> * at / g_sampleRate);
        // For any positive t this lies between -1 and 1, which keeps the stage stable.
        m_coefficients[i].reach((t - 1.0f) / (t + 1.0f));
    }
}

void AllpassPhaser::play(std::span<float> block, std::span<float>, int at) noexcept {
    m_rows.process(block, [this, at](int pairs, Row& row, std::span<float> sound) noexcept {
        playRow(pairs, row, sound, at);
    });
}

void AllpassPhaser::playRow(int pairs, Row& row, std::span<float> block, int at) noexcept {
    // Turns the count into a constant of the template, so the inner loop has a fixed length. Any
    // other number plays six pairs, the most a Row holds.
    switch (pairs) {
        case 1: return playPairs<1>(row, block, at);
        case 2: return playPairs<2>(row, block, at);
        case 3: return playPairs<3>(row, block, at);
        case 4: return playPairs<4>(row, block, at);
        case 5: return playPairs<5>(row, block, at);
        default: return playPairs<6>(row, block, at);
    }
}

template <std::size_t Pairs>
void AllpassPhaser::playPairs(Row& row, std::span<float> block, int at) noexcept {
    std::array<Pair, kMostPairs> states = row.states;  // copies: the loop below keeps them at hand
    const std::array<Ramp, 4> coefficients = m_coefficients;
    const Ramp dry = m_mix.dry, wet = m_mix.wet, feedback = m_feedback;
    float last = row.last;
    for (float& sample : block) {
        // Feedback takes the output of the frame before, as this frame's isn't known yet.
        float x = sample + feedback.at(at) * last;
        // Even pairs use coefficients 0 and 1, odd ones 2 and 3, so the spread repeats every four
        // stages.
        for (std::size_t i = 0; i < Pairs; ++i) {
            // Two stages at once: the second needn't wait for the first.
            const float a = coefficients[i % 2 * 2].at(at);
            const float b = coefficients[i % 2 * 2 + 1].at(at);
            Pair& state = states[i];
            const float between = a * x + state.first;
            // Equals b * between + state.second, written out so that it needn't wait for
            // `between`.
            const float out = a * b * x + (b * state.first + state.second);
            state.first = x - a * between;
            state.second = between - b * out;
            x = out;
        }
        // Kept before the mix, so the dry sound and the level stay out of the loop.
        last = x;
        sample = dry.at(at) * sample + wet.at(at) * x;
        ++at;
    }
    row.states = states;
    row.last = last;
}
