#pragma once

#include <vector>

/// What a knob holds: a position on its way from stop to stop, and the value that belongs to it.
/// They are the same but for a stepped knob with values of its own.
class KnobValue {
public:
    /// Positions that the knob may take, none for a smooth one; `values` belong to them one by one.
    void setStops(std::vector<float> positions, std::vector<float> values = {});

    /// Returns whether the position asked for is a new one.
    bool setPosition(double position);
    /// Returns whether the value is a new one.
    bool setValue(double value);

    double position() const { return m_position; }
    double value() const { return m_value; }
    bool stepped() const { return !m_positions.empty(); }

private:
    std::vector<float> m_positions;
    std::vector<float> m_values;
    double m_position = 0.0;
    double m_value = 0.0;
};

/// The entry nearest to x, the first of equals; -1 when all are 1 or more away.
int nearestStop(const std::vector<float>& stops, double x);
