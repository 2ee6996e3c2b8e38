#pragma once

#include <QSizeF>

/// How much larger everything must be for fingers to hit what they aim at, on a screen of so many
/// pixels and millimetres. It never leaves less than 800 x 480.
double fingerScale(QSizeF pixels, QSizeF millimetres);

/// On a dense screen, begins the program anew at that scale. QT_SCALE_FACTOR, if set, is left as it
/// is. Called first after the application object was made, with the arguments of main.
void scaleForFingers(char** arguments);
