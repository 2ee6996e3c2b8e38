#include "screens/main/scaleForFingers.h"

#include <unistd.h>

#include <QGuiApplication>
#include <QScreen>
#include <algorithm>

#include "screens/main/chooseRenderer.h"
#include "screens/theme/screenScale.h"

double fingerScale(QSizeF pixels, QSizeF millimetres) {
    // Some televisions and projectors tell their shape in place of their size.
    const bool isShape = millimetres == QSizeF(160, 90) || millimetres == QSizeF(160, 100);
    if (isShape || millimetres.width() < 100.0) return 1.0;
    const double fitting = std::min(pixels.width() / 800.0, pixels.height() / 480.0);
    const double most = std::max(1.0, std::floor(4.0 * fitting) / 4.0);
    return std::min(most, touchScale(pixels.width() / millimetres.width()));
}

void scaleForFingers(char** arguments) {
    if (qEnvironmentVariableIsSet("QT_SCALE_FACTOR")) return;
    const QScreen& screen = *QGuiApplication::primaryScreen();
    const double wish = fingerScale(screen.size(), screen.physicalSize());
    // At a fraction, the software renderer leaves gaps in all rounded rectangles.
    const double scale = isDrawnInSoftware() ? std::floor(wish) : wish;
    if (scale == 1.0) return;
    qputenv("QT_SCALE_FACTOR", QByteArray::number(scale));
    execv("/proc/self/exe", arguments);  // returns only if that fails: then it stays small
}
