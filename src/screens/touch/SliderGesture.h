#pragma once

#include <vector>

/// Turns the way of a finger into ways of a slider's handle, from 0 to 1. The handle doesn't jump
/// to the finger.
class SliderGesture {
public:
    void begin(double value, double along) {
        m_firstValue = value;
        m_first = along;
    }
    /// `along` and `travel` in pixels, growing with the value; `aside` is how far the finger is
    /// from the track: each 100 pixels halve its way.
    double move(double along, double travel, double aside = 0.0) const;

private:
    double m_firstValue = 0.0;
    double m_first = 0.0;
};

/// Between 0 and 1, on the nearest stop if there are any.
double settle(double value, const std::vector<float>& stops);
