#pragma once

#include <QColor>

/// The colour turned round the wheel, as light and as strong to the eye as before.
QColor turnHue(const QColor& color, double degrees);
