/*
 * Keeps a knob's position and value in step: either one may be set, and with stops the other
 * follows from the same index in the second list.
 */
#include "screens/touch/KnobValue.h"

#include <algorithm>
#include <cmath>

int nearestStop(const std::vector<float>& stops, double x) {
    int nearest = -1;
    float best = 1.0f;
    for (std::size_t i = 0; i < stops.size(); ++i) {
        const float distance = static_cast<float>(std::abs(x - static_cast<double>(stops[i])));
        if (distance < best) {
            best = distance;
            nearest = static_cast<int>(i);
        }
    }
    return nearest;
}

void KnobValue::setStops(std::vector<float> positions, std::vector<float> values) {
    m_positions = std::move(positions);
    m_values = std::move(values);
    // Both lists end up equally long, so an index found in one is good in the other; values
    // without positions are dropped.
    m_values.resize(m_values.empty() ? 0 : m_positions.size());
}

bool KnobValue::setPosition(double position) {
    if (!std::isfinite(position) || position == m_position) return false;
    m_position = m_value = std::clamp(position, 0.0, 1.0);
    if (stepped()) {
        // With positions 0, 0.5, 1 and values 0, 7, 12, asking for 0.6 gives position 0.5 and
        // value 7.
        const int stop = nearestStop(m_positions, m_position);
        if (stop >= 0) m_position = m_positions[stop];
        m_value = m_values.empty() ? m_position : m_values[std::max(stop, 0)];
    }
    return true;
}

bool KnobValue::setValue(double value) {
    if (!std::isfinite(value)) return false;
    const bool isNew = value != m_value;
    if (m_values.empty()) {
        setPosition(value);
        // setPosition returns early at an unchanged position, and m_value may then still date from
        // other stops.
        m_value = stepped() ? m_position : std::clamp(value, 0.0, 1.0);
        return isNew;
    }
    const int stop = nearestStop(m_values, value);
    m_value = stop >= 0 ? m_values[stop] : value;
    m_position = m_positions[std::max(stop, 0)];
    return isNew;
}
