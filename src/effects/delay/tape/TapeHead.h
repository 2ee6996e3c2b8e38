#pragma once

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FilterChain.h"
#include "effects/delay/lines/EchoLine.h"
#include "effects/delay/lines/saturation.h"

/// One playback head of a tape or a drum, with a track of its own: it hears only itself again.
class TapeHead {
public:
    EchoLine& track() noexcept { return m_track; }
    void setFeedback(float gain) noexcept { m_feedback.set(gain); }
    /// Up to two, on what the head plays, and so on each repeat.
    void setFilters(std::span<const FilterRow> rows) noexcept { m_filters.set(rows); }
    /// Of what is recorded. Never called: the track stays clean.
    void setSaturation(float ceiling) noexcept {
        m_saturates = true;
        m_clipper.set(ceiling);
    }

    /// Before each step of kStepFrames; the jitter is in samples.
    void plan(double jitter) noexcept {
        m_track.plan(jitter);
        m_feedback.plan();
        if (m_saturates) m_clipper.plan();
    }
    /// `sound` becomes its echoes.
    void process(std::span<float> sound, int at) noexcept {
        m_track.repeat(
            sound, m_feedback, at,
            [this](std::span<float> played, int) { m_filters.process(played); },
            [this](std::span<float> recorded, int from) {
                if (m_saturates) m_clipper.process(recorded, from);
            });
    }

private:
    EchoLine m_track;
    Glide m_feedback;
    FilterChain<2> m_filters;
    SoftClipper m_clipper;
    bool m_saturates = false;
};

// One-pole filters as designs for a FilterRow.

inline BiquadCoefficients onePoleLowPass(float, float hz, float) noexcept {
    const double share = FiltOnePole::lowPassCoefficient(hz);
    return {.b0 = share, .a1 = share - 1.0};
}
/// A low-pass and a high-pass in one section.
inline BiquadCoefficients onePoleBand(float, float highestHz, float lowestHz) noexcept {
    const double share = FiltOnePole::lowPassCoefficient(highestHz);
    const double fast = 1.0 - share, slow = 1.0 - FiltOnePole::lowPassCoefficient(lowestHz);
    return {share * slow, -share * slow, 0.0, -(fast + slow), fast * slow};
}
