#pragma once

#include "dsp/envelopes/Glide.h"
#include "dsp/math/sine.h"
#include "dsp/sampleRate.h"

/// The periodic faults of a tape's speed: the slow wow of a reel, the fast flutter of a capstan.
class TapeWarble {
public:
    /// How far each moves a head, either way.
    void set(float wowMs, float flutterMs) noexcept {
        m_wowMs.set(wowMs);
        m_flutterMs = flutterMs;
    }
    /// Once for each step of kStepFrames: the sway, in samples.
    double next() noexcept {
        m_wowMs.plan();
        if (m_wowMs.isSilent()) return 0.0;
        const float ms =
            m_wowMs.value() * turn(m_wowTurns, 0.7) + m_flutterMs * turn(m_flutterTurns, 9.3);
        return 0.001 * ms * g_sampleRate;
    }

private:
    static float turn(double& turns, double hz) noexcept {
        turns += hz * kStepFrames / g_sampleRate;
        if (turns >= 1.0) turns -= 1.0;
        return sineOfTurns(static_cast<float>(turns));
    }

    Glide m_wowMs{0.045f};
    float m_flutterMs = 0.0f;
    double m_wowTurns = 0.0, m_flutterTurns = 0.0;
};
