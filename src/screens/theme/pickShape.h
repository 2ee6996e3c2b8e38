#pragma once

#include <QPainterPath>

/// The pick, our one ornament, in a box of 100 with its tip at the bottom.
const QPainterPath& pickShape();
/// The same in a box of `size` around `centre`. Turned by 0 degrees it points up, by 90 to the
/// right.
QPainterPath pickAt(QPointF centre, double size, double degrees);
