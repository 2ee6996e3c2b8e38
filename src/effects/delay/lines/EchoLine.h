#pragma once

#include "effects/delay/lines/EchoTape.h"

/// A line heard through a head that moves: a new delay is reached at a glide, which bends the pitch
/// of the echoes as on a tape machine.
class EchoLine final : public EchoTape {
public:
    explicit EchoLine(float dcBlockHz = kUsualBlockHz) noexcept : EchoTape(dcBlockHz) {
        m_arrival.setOn(true);
    }

    /// How far the head goes with each sample, as a share of the way that is left.
    void setGlide(double share) noexcept;
    void setTarget(double delay) noexcept override { m_target = held(delay); }
    void leap() noexcept override { m_leaps = true; }
    /// Of the head, without its sway.
    double delay() const noexcept { return m_delay; }

    int ready(int at, std::size_t wanted) const noexcept override;
    /// Another head on the same tape, at a share of the delay; that must be longer than a step.
    void readAt(double share, std::span<float> echoes, int at) const noexcept;

private:
    static constexpr double kShortest = 4.0;

    void move(double wobble, double sway) noexcept override;
    void playBack(std::span<float> echoes, int at) noexcept override { hear(1.0, echoes, at); }
    bool beginLeap() noexcept;
    void hear(double share, std::span<float> echoes, int at) const noexcept;
    double held(double delay) const noexcept;
    Ramp loudness(double share) const noexcept;

    double m_kept = 0.0;  // of the way, after a whole step
    double m_target = kShortest;
    double m_goal = kShortest;   // the target that the head knows of
    double m_lead = kShortest;   // goes there first, and the head follows
    double m_delay = kShortest;  // without the sway
    double m_way = 0.0;          // of the head in the last step
    double m_from = kShortest;   // of the head, as the step begins
    double m_slope = 0.0;
    double m_slopeBefore = 0.0;  // in the last step
    bool m_leaps = false;
    double m_left = kShortest;  // where the head leapt from
    Fade m_arrival;
};
