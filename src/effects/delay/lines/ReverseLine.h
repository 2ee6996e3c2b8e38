#pragma once

#include "effects/delay/lines/EchoTape.h"

/// A line played backwards in chunks. The reader runs away from the newest sample; when it is the
/// set time behind, which takes half that time, it crossfades to the newest sample again.
class ReverseLine final : public EchoTape {
public:
    void clear() noexcept override;
    void setTarget(double distance) noexcept override;
    int ready(int at, std::size_t wanted) const noexcept override;

private:
    void move(double, double) noexcept override;
    void playBack(std::span<float> echoes, int at) noexcept override;
    /// Until the running crossfade ends or the next one begins.
    int32_t framesToChange() const noexcept;
    void playSeam(std::span<float> echoes) noexcept;

    double m_target = 0.0, m_distance = 0.0;
    int32_t m_seam = 1;    // frames of a crossfade
    int32_t m_age = 0;     // of the next sample to be read: it grows by two with each frame
    int32_t m_toFade = 0;  // frames that are left of the crossfade
};

/// A line played backwards by two readers that overlap, each under a Hann window: the sound swells
/// and has no seam. Its time is the length of a chunk, and at most half that of the line.
class SwellLine final : public EchoTape {
public:
    void setTarget(double chunk) noexcept override;

private:
    struct Reader {
        int32_t age = 0;  // as the step begins
        Ramp window;
    };

    void move(double, double) noexcept override;
    void playBack(std::span<float> echoes, int at) noexcept override;

    int m_targetSteps = 1;
    int m_steps = 1;  // of half a chunk, in which one reader rises and the other falls
    int m_done = 0;
    Reader m_rising, m_falling;
};
