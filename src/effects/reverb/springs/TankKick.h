#pragma once

#include <random>
#include <span>

#include "dsp/delay/DelayLine.h"
#include "dsp/filters/FiltBiquad.h"

/// A knock against a spring tank, at the reduced rate: a thump that bounces in a line of its own.
/// No two are alike, but the instances of all channels draw the same.
class TankKick {
public:
    TankKick() { m_line.resize(2000); }
    void onSampleRateChanged() noexcept;
    void clear() noexcept;

    /// `bounce` is in samples.
    void strike(int32_t bounce) noexcept;
    bool isRinging() const noexcept { return m_frame < kRingingFrames; }
    /// Adds its crash to what the spring hears, and writes its boom for the room.
    void process(std::span<float> spring, std::span<float> boom) noexcept;

private:
    static constexpr int32_t kRingingFrames = 44100;  // by then it is 140 dB down

    float draw() noexcept { return static_cast<float>(m_random()) / 0x1p31f; }

    DelayLine m_line;
    FiltBiquad m_crash, m_boom;
    std::minstd_rand m_random{63};
    int32_t m_frame = kRingingFrames;  // since the last strike
    int32_t m_bounce = 1;
    float m_feedback = 0.0f, m_gain = 0.0f, m_last = 0.0f;
};
