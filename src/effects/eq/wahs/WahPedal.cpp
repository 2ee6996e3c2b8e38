/*
 * Turns a fixed position, a wave or the loudness of the guitar into one pedal position per sample.
 * follow() sets the chosen source as the target of a glide and stores each step of it. The wave
 * and the envelope keep their state between blocks until reset().
 */
#include "effects/eq/wahs/WahPedal.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "dsp/filters/SweptFilter.h"
#include "dsp/math/shareOfStep.h"
#include "dsp/math/sine.h"

void WahPedal::onSampleRateChanged() noexcept {
    m_attack = shareOfStep(0.1f * g_sampleRate);
    m_release = shareOfStep(0.01f * g_sampleRate);
    // At 48 kHz this is 48 samples; the lower limit of 1 keeps the mean in touch() from dividing
    // by zero.
    m_window = std::max(1, static_cast<int>(std::lround(0.001f * g_sampleRate)));
    m_emphasis.designPeaking(6.0f, 800.0f, 1.0f);
    reset();
}

// Leaves m_position alone, so the pedal glides on from where it was.
void WahPedal::reset() noexcept {
    m_turns = 0.0;
    m_envelope = m_sum = m_heard = 0.0f;
    m_summed = 0;
}

void WahPedal::follow(std::span<const float> guitar, float* positions) noexcept {
    std::array<float, SweptFilter::kLongest> heard;
    m_emphasis.process(guitar.data(), heard.data(), static_cast<int32_t>(guitar.size()));
    for (std::size_t i = 0; i < guitar.size(); ++i) {
        switch (m_source) {
            case Foot: m_position.set(m_foot); break;
            case Wave: m_position.set(wave()); break;
            case Touch: m_position.set(touch(heard[i])); break;
        }
        positions[i] = m_position.step();
    }
}

/// Stays long at the heel and turns quickly at the toe.
float WahPedal::wave() noexcept {
    // Peaks twice a turn: 0 turns give 0, an eighth gives about 0.16, a quarter gives 1 and a half
    // gives 0 again.
    const float position = 1.0f - std::sqrt(std::abs(cosineOfTurns(static_cast<float>(m_turns))));
    m_turns += static_cast<double>(m_waveHz) / g_sampleRate;
    if (m_turns >= 1.0) m_turns -= 1.0;
    return position;
}

float WahPedal::touch(float sample) noexcept {
    const float loudness = std::abs(15.008514f * m_sensitivity * sample);
    // Falls towards zero, not towards the sample, whenever the sample is no louder than the
    // envelope.
    m_envelope +=
        loudness > m_envelope ? (loudness - m_envelope) * m_attack : -m_envelope * m_release;
    m_sum += m_envelope;
    if (++m_summed >= m_window) {
        // Changes once per window and holds in between; the glide in follow() rounds off these
        // steps.
        m_heard = std::min(m_sum / static_cast<float>(m_summed), 1.0f);
        m_sum = 0.0f;
        m_summed = 0;
    }
    return m_heard;
}
