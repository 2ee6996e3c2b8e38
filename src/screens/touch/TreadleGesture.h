#pragma once

#include <QPointF>
#include <QSizeF>

/// How a finger works a foot pedal, by pushing its plate up and down: on either side of its hinge
/// (volume, wah), or as a whole (pitch). Values run from 0, toe up, to 1, toe down.
class TreadleGesture {
public:
    // clang-format off
    static constexpr double kHingeX = 0.292, kHingeY = 0.764;  // of the plate's box
    static constexpr double kTilt = 10.0;                      // degrees from 0 to 1
    // clang-format on

    void begin(bool hinged, QSizeF size, double value, QPointF at);
    double move(QPointF to) const;

private:
    double m_start = 0.0;
    double m_first = 0.0;
    double m_way = 0.0;  // down, in pixels, from 0 to 1
};
