/*
 * Builds the outline of the pick once, at the first call, and maps copies of it to any place, size
 * and direction.
 */
#include "screens/theme/pickShape.h"

#include <QTransform>

const QPainterPath& pickShape() {
    static const QPainterPath shape = [] {
        // clang-format off
        constexpr double curves[][6] = {
            {60, 99, 66, 89, 74, 75},
            {86, 54, 96, 36, 96, 23},
            {96, 8, 76, 3.5, 50, 3.5},
            {24, 3.5, 4, 8, 4, 23},
            {4, 36, 14, 54, 26, 75},
            {34, 89, 40, 99, 50, 99},
        };
        // clang-format on
        QPainterPath path(QPointF(50, 99));
        // Each curve starts where the last one ended: two handles, then the end point. The last
        // returns to the tip at 50, 99.
        for (const auto& c : curves) path.cubicTo(c[0], c[1], c[2], c[3], c[4], c[5]);
        path.closeSubpath();
        return path;
    }();
    return shape;
}

QPainterPath pickAt(QPointF centre, double size, double degrees) {
    // Points go through these steps from the last to the first. With size 40 and 0 degrees the tip
    // at 50, 99 becomes 0, 49, then 0, 19.6, and the half turn puts it 19.6 above the centre.
    return QTransform::fromTranslate(centre.x(), centre.y())
        .rotate(degrees + 180.0)
        .scale(size / 100.0, size / 100.0)
        .translate(-50.0, -50.0)
        .map(pickShape());
}
