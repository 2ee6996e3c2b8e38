#pragma once

#include "dsp/envelopes/Ramp.h"
#include "dsp/math/smoothStep.h"

/// A gain that goes to its target along an S-curve, a step of kStepFrames at a time. The curve has
/// no corners, so that even a switch makes no click. A new target waits until the running fade has
/// ended. New, it begins at its first target.
class Fade {
public:
    static constexpr int kUsualSteps = 14;  // 10 ms
    static constexpr int kQuickSteps = 8;   // 6 ms

    explicit Fade(int steps) noexcept : m_steps(steps), m_done(steps) {}
    Fade() noexcept : Fade(kUsualSteps) {}

    void setOn(bool on) noexcept { m_target = on ? 1.0f : 0.0f; }
    float target() const noexcept { return m_target; }
    /// Goes on from here to the target.
    void startFrom(float value) noexcept {
        m_to = value;
        m_done = m_steps;
        m_fresh = false;
        m_ramp.startFrom(value);
    }

    /// Before each step.
    void plan() noexcept {
        if (m_fresh) return startFrom(m_target);
        if (hasArrived()) {
            if (m_target == m_to) return m_ramp.startFrom(m_to);
            m_from = m_to;
            m_to = m_target;
            m_done = 0;
        }
        const float t = static_cast<float>(++m_done) / static_cast<float>(m_steps);
        m_ramp.reach(m_from + (m_to - m_from) * smoothStep(t));
    }
    /// Whether the last fade is over at the end of the planned step.
    bool hasArrived() const noexcept { return m_done == m_steps; }
    bool hasArrivedAt(float value) const noexcept { return hasArrived() && m_to == value; }
    /// Whether the gain is this all through the planned step.
    bool restsAt(float value) const noexcept {
        return hasArrivedAt(value) && m_ramp.slope() == 0.0f;
    }

    operator const Ramp&() const noexcept { return m_ramp; }
    float at(int frame) const noexcept { return m_ramp.at(frame); }
    float end() const noexcept { return m_ramp.end(); }

private:
    Ramp m_ramp;
    float m_from = 0.0f, m_to = 0.0f, m_target = 0.0f;
    int m_steps;
    int m_done;
    bool m_fresh = true;
};
