#pragma once

#include <zita-resampler/vresampler.h>

#include "audio/devices/StereoQueue.h"

/// Joins two sound cards, each of which has a clock of its own: what one records comes out at the
/// pace of the other. How much is on its way tells how far the clocks have drifted apart, and the
/// resampler follows that by a control loop of second order.
class ClockBridge {
public:
    /// Gives periods of so many frames. False when there is no way from one rate to the other.
    bool init(int32_t fromHz, int32_t toHz, int32_t frames);
    /// What it adds to the delay of the card that plays; 0 before `init`.
    int32_t delayFrames() const noexcept { return static_cast<int32_t>(m_reserve); }

    // Audio thread.

    /// Where recorded frames are added.
    StereoQueue& recorded() noexcept { return m_recorded; }
    /// After all that was recorded has been added, and before `give`. `late` is how many frames the
    /// card that plays has gone on since it asked for this period.
    void follow(int32_t late) noexcept;
    /// The next period, left and right in turn; silence for what is missing.
    const float* give() noexcept;

private:
    void startAnew(int32_t wanted) noexcept;

    VResampler m_resampler;
    StereoQueue m_recorded;
    std::vector<float> m_period;
    int32_t m_frames = 0;
    double m_ratio = 1.0;      // frames that come out for one that goes in, if the clocks agree
    double m_reserve = 0.0;    // frames that should be left after a period
    double m_bandwidth = 0.0;  // of the loop, in radians a period
    double m_smoothing = 0.0;
    double m_excess = 0.0;  // frames that are left beyond the reserve, smoothed
    double m_drift = 0.0;   // of the clocks, relative
};
