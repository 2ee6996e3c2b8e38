#pragma once

#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/envelopes/Ramp.h"

/// A line heard through a head that moves: a new delay is reached at a glide, which bends the pitch
/// of the echoes as on a tape machine. Over a silent line the head is there at once, so that a new
/// effect keeps time from the first note. Delays are in samples.
class EchoLine {
public:
    /// Main thread: makes room for this time, and clears.
    void resize(int32_t samples) {
        m_line.resize(samples);
        m_silent = true;
    }
    void clear() noexcept {
        m_line.clear();
        m_silent = true;
    }

    /// How far the head goes with each sample, as a share of the way that is left.
    void setGlide(double share) noexcept;
    void setTarget(double delay) noexcept { m_target = held(delay); }

    /// Before each step of kStepFrames. `wobble` is added to where the head wants to go, `sway` to
    /// where it is.
    void plan(double wobble = 0.0, double sway = 0.0) noexcept;
    /// How many of the frames from `at` on have their echo in the line already; at least 2.
    int ready(int at, std::size_t wanted) const noexcept;
    /// Their echoes. The frames themselves must be written next.
    void read(std::span<float> echoes, int at) const noexcept;
    void write(std::span<const float> block) noexcept;

private:
    static constexpr double kShortest = 4.0;

    double held(double delay) const noexcept;

    DelayLine m_line;
    bool m_silent = true;
    double m_kept = 0.0;  // of the way, after a whole step
    double m_target = kShortest;
    double m_delay = kShortest;  // without the sway
    double m_from = kShortest;   // of the head, as the step begins
    double m_slope = 0.0;
};
