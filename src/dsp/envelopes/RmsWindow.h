#pragma once

#include <span>
#include <vector>

/// The root mean square (RMS) of the last samples, from a running sum that neither drifts nor
/// falls below 0.
class RmsWindow {
public:
    /// Main thread: makes room, and clears.
    void resize(int samples);
    /// Replaces each sample by the RMS of the window that ends with it.
    void process(std::span<float> block) noexcept;

private:
    std::vector<float> m_squares = {0.0f};  // a ring
    std::size_t m_at = 0;
    double m_sum = 0.0;
    double m_freshSum = 0.0;  // since the ring went round: nothing was ever taken from it
};
