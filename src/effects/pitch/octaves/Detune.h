#pragma once

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/math/sine.h"
#include "dsp/sampleRate.h"

/// A second, wavering copy of a sound at half its level: a delay of 2.1 ms that an LFO moves twice
/// a second.
class Detune {
public:
    /// Main thread.
    void onSampleRateChanged() {
        m_line.resize(0.005f, g_sampleRate);
        m_delay.restart();
    }
    void clear() noexcept { m_line.clear(); }

    /// Before each step. At a `depth` of 0 the copy fades away.
    void plan(float depth) noexcept {
        const float rate = g_sampleRate;
        m_turns += 2.0f * kStepFrames / rate;
        if (m_turns >= 1.0f) m_turns -= 1.0f;
        m_depth.set(depth);
        m_depth.plan();
        m_delay.reach(rate * (0.0021f + 0.002f * m_depth.value() * cosineOfTurns(m_turns)));
        m_gain.set(depth > 0.0f ? 0.5f : 0.0f);
        m_gain.plan();
    }

    /// Adds the copy of `in` to `sum`, for the frames of a step from `at` on.
    void addTo(std::span<float> sum, std::span<const float> in, int at) noexcept {
        if (m_gain.value() < 1e-6f) return m_line.write(in);
        for (int i = 0; i < std::ssize(in); ++i) {
            m_line.write(in[i]);
            sum[i] += m_gain.at(at + i) * m_line.readLinear(m_delay.at(at + i));
        }
    }

private:
    DelayLine m_line;
    float m_turns = 0.0f;
    Ramp m_delay;
    Glide m_depth{0.045f}, m_gain{0.015f};
};
