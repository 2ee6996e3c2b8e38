#pragma once

#include <array>
#include <span>

#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltBiquad.h"

/// Shapes the stereo field, in this order: bass in mono, width by mid and side, a place for each
/// channel, polarity, swap. At its neutral width it is 3 dB louder than its input. New, it has no
/// side signal. Every change glides.
class StereoImager {
public:
    StereoImager() { update(); }

    /// Below it the sound is mono; 0 or less: nowhere. Again after a change of rate.
    void setCrossover(float hz) noexcept;
    /// From 0 to 1: the side signal from -12 to 12 dB. Any other value is ignored.
    void setWidth(float width) noexcept;
    /// Where the two channels go, from -1 (left) to 1 (right). Ignored unless both lie within.
    void setPan(float left, float right) noexcept;
    void setInvert(bool left, bool right) noexcept;
    void setSwap(bool on) noexcept;
    void setMono(bool on) noexcept;
    void clear() noexcept;

    /// In place.
    void process(std::span<float> left, std::span<float> right) noexcept;

private:
    static constexpr std::size_t kLongest = 256;

    /// The mid or the side signal on its way to both outputs.
    struct Signal {
        FiltBiquad lowPass;
        Glide whole, lows;  // gains of the signal and of what lies below the crossover
        Glide toLeft, toRight;
    };

    void update() noexcept;
    void processPart(std::span<float> left, std::span<float> right) noexcept;

    std::array<float, 2> m_positions = {-1.0f, 1.0f};
    std::array<float, 2> m_signs = {1.0f, 1.0f};
    float m_midGain = 1.0f;
    float m_sideGain = 0.0f;
    bool m_isSplit = false;
    bool m_isSwapped = false;
    bool m_isMono = false;
    Signal m_mid;
    Signal m_side;
};
