/*
 * Reckons each handle place from where the drag began, so no error adds up, and fits places to the
 * stops.
 */
#include "screens/touch/SliderGesture.h"

#include <algorithm>
#include <cmath>

#include "screens/touch/KnobValue.h"

double SliderGesture::move(double along, double travel, double aside) const {
    if (travel <= 0.0) return m_firstValue;
    // Begun at 0.5, 50 of 200 pixels along and 100 aside: 0.5 + 0.5 * 50 / 200 = 0.625.
    return m_firstValue + std::exp2(-std::abs(aside) / 100.0) * (along - m_first) / travel;
}

double settle(double value, const std::vector<float>& stops) {
    value = std::clamp(value, 0.0, 1.0);
    const int stop = nearestStop(stops, value);
    return stop >= 0 ? stops[stop] : value;
}
