/*
 * Turns the hue of a colour while its lightness and strength stay. turnHue takes the display
 * values to linear light, then to cube roots of cone responses, then to one lightness and two
 * colour axes. It rotates the two axes and goes the same way back.
 */
#include "screens/faces/hue.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
double toLinear(double c) { return c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4); }
float toDisplay(double c) {
    // A turned colour can lie outside what the display can show, so each channel is cut to its
    // range.
    c = std::clamp(c, 0.0, 1.0);
    return float(c <= 0.0031308 ? 12.92 * c : 1.055 * std::pow(c, 1 / 2.4) - 0.055);
}
}  // namespace

// By way of Oklab (Ottosson 2020), in which equal angles are equal steps for the eye.
QColor turnHue(const QColor& color, double degrees) {
    const double r = toLinear(color.redF());
    const double g = toLinear(color.greenF());
    const double b = toLinear(color.blueF());
    const double l = std::cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
    const double m = std::cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
    const double s = std::cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);

    const double light = 0.2104542553 * l + 0.7936177850 * m - 0.0040720468 * s;
    const double a0 = 1.9779984951 * l - 2.4285922050 * m + 0.4505937099 * s;
    const double b0 = 0.0259040371 * l + 0.7827717662 * m - 0.8086757660 * s;
    const double turn = degrees * std::numbers::pi / 180.0;
    // A plain rotation keeps the distance from the origin, which is the colour's strength; `light`
    // goes through untouched.
    const double a1 = a0 * std::cos(turn) - b0 * std::sin(turn);
    const double b1 = a0 * std::sin(turn) + b0 * std::cos(turn);

    // Cubing undoes the cube roots above.
    const double l3 = std::pow(light + 0.3963377774 * a1 + 0.2158037573 * b1, 3);
    const double m3 = std::pow(light - 0.1055613458 * a1 - 0.0638541728 * b1, 3);
    const double s3 = std::pow(light - 0.0894841775 * a1 - 1.2914855480 * b1, 3);
    return QColor::fromRgbF(toDisplay(4.0767416621 * l3 - 3.3077115913 * m3 + 0.2309699292 * s3),
                            toDisplay(-1.2684380046 * l3 + 2.6097574011 * m3 - 0.3413193965 * s3),
                            toDisplay(-0.0041960863 * l3 - 0.7034186147 * m3 + 1.7076147010 * s3),
                            color.alphaF());
}
