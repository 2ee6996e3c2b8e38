/*
 * Paints what is seen through a window: light behind slats, or the cones of a cabinet. paintLamp
 * takes an opening function and a Variant from the key's seed, fills the window with a coloured
 * glow and lays dark slats over it, row by row. For each step along a slat, the opening function
 * tells how thin it is there, so the pattern shows only as light between the slats. paintCones
 * needs no seed; its layout follows from the window's size and the number of cones.
 */
#include <QPainter>
#include <QPainterPath>
#include <algorithm>
#include <cmath>
#include <numbers>

#include "screens/faces/Seed.h"
#include "screens/faces/facePainter.h"
#include "screens/faces/hue.h"
#include "screens/theme/palette.h"

namespace {
/// What the seed makes of a pattern.
struct Variant {
    double k;      // 5 to 10: how fine it is
    double side;   // -1 or 1: which way it leans
    double shift;  // -1 to 1: how far it lies from the middle
};

/// How far the slats open at a place, -1 to 1. dx and dy are counted in window heights from the
/// centre.
using Opening = double (*)(double dx, double dy, const Variant& v);

double rings(double dx, double dy, const Variant& v) {
    // The centre lies up to a quarter of the height beside the middle, and the rings weaken
    // outwards.
    const double r = std::hypot(dx - 0.25 * v.shift, dy);
    return std::cos(2.8 * v.k * r) * std::exp(-0.55 * r);
}
double discs(double dx, double dy, const Variant& v) {
    constexpr double kEdge = 0.05;  // over which a disc fades out
    const double radius = 0.035 * v.k + 0.15;
    // `abs` makes two discs of one, each 0.06 away from the middle line, and `copysign` moves one
    // up as the other goes down.
    const double r =
        std::hypot(std::abs(dx) - 0.06 - radius, dy - std::copysign(0.14, dx) * v.shift);
    // About 0.75 well inside a disc, -0.075 on its edge and -0.9 outside.
    return -0.075 + 0.825 * std::tanh((radius - r) / kEdge);
}
double drift(double dx, double dy, const Variant& v) {
    const double along = (0.9 * v.side * dx + 0.8 * dy) * v.k / 6.5 + 0.5 * v.shift;
    return std::sin(2.0 * std::numbers::pi * along) * std::cos(2.2 * dx);
}
double rays(double dx, double dy, const Variant& v) {
    const double n = 2.0 * std::round(12.0 + (v.k - 5.0));  // even, 24 to 34
    // The rays meet 0.55 heights below the middle, just under the window's bottom edge.
    return std::cos(n * std::atan2(dx - 0.3 * v.shift, 0.55 - dy));
}
// Used by both `waves` and `slat`, so that the bend of a slat and its thickness stay in step.
double wavePhase(double dx, double dy, const Variant& v) {
    return 0.55 * v.k * dx + 2.0 * v.side * dy + std::numbers::pi * v.shift;
}
double waves(double dx, double dy, const Variant& v) {
    return 0.5 * std::cos(wavePhase(dx, dy, v));
}
double weave(double dx, double dy, const Variant& v) {
    return std::sin(10.0 * v.side * dx * v.k / 7.5) * std::sin((9.4 + 3.5 * v.shift) * dy);
}

// The seed picks by index, so a new order or length gives existing keys other patterns.
constexpr Opening kOpenings[] = {rings, discs, drift, rays, waves, weave};

struct Light {
    Figure group;
    QRgb centre, inner, outer, rim;
};
// The first is also that of amps without a group.
constexpr Light kLights[] = {
    {Figure::Crunch, 0xFFFFE3AB, 0xFFFBB360, 0xFFAC571D, 0xFF441B09},
    {Figure::Clean, 0xFFFFF8E4, 0xFFF2DFA6, 0xFF97855A, 0xFF352F1E},
    {Figure::HighGain, 0xFFFFD0B8, 0xFFF2805E, 0xFF9C2F3A, 0xFF3A0E1E},
    {Figure::Bass, 0xFFE6DAFF, 0xFFA891F0, 0xFF54429A, 0xFF1A1540},
    {Figure::Acoustic, 0xFFEEF6CE, 0xFFB8D07E, 0xFF607A3E, 0xFF1D2A16},
};

QRadialGradient lamp(Figure group, double turn) {
    const Light* found = std::ranges::find(kLights, group, &Light::group);
    const Light& colors = found == std::end(kLights) ? kLights[0] : *found;
    // As wide as the window, in a box of its height.
    QRadialGradient light(0, 0, 0.62);
    light.setColorAt(0.0, turnHue(colors.centre, turn));
    light.setColorAt(0.25, turnHue(colors.inner, turn));
    light.setColorAt(0.6, turnHue(colors.outer, turn));
    light.setColorAt(1.0, turnHue(colors.rim, turn));
    return light;
}

QPainterPath slat(const QRectF& window, double y, double pitch, Opening opening,
                  const Variant& variant) {
    const double height = window.height();
    QPolygonF upper, lower;
    // The last point falls past the right edge, so that no slat ends within the window.
    for (double x = window.left(); x <= window.right() + 2.0; x += 2.0) {
        const double dx = (x - window.center().x()) / height;
        const double dy = (y - window.center().y()) / height;
        const double bend =
            opening == waves ? 1.6 * pitch * std::sin(wavePhase(dx, dy, variant)) : 0.0;
        // An opening of 1 leaves a slat 0.3 pitches thick, 0 gives 0.6 and -1 gives 0.9. For a
        // pitch of 8 that is 2.4, 4.8 and 7.2.
        const double half = 0.5 * pitch * (0.6 - 0.3 * opening(dx, dy, variant));
        upper << QPointF(x, y + bend - half);
        // Prepended, so that the two edges put together run once round the slat instead of
        // crossing it.
        lower.prepend(QPointF(x, y + bend + half));
    }
    QPainterPath path;
    path.addPolygon(upper + lower);
    path.closeSubpath();
    return path;
}
}  // namespace

void paintLamp(QPainter& painter, const QRectF& window, double radius, const QString& key,
               Figure group, bool on) {
    Seed seed(key.toUtf8());
    const Opening opening = kOpenings[seed.pick(std::size(kOpenings))];
    const double k = seed.between(5.0, 10.0);
    const double turn = seed.between(-10.0, 10.0);
    // Braces evaluate from left to right, so the side is drawn before the shift. As with the draws
    // above, their order decides what a key looks like.
    const Variant variant{k, seed.pick(2) ? 1.0 : -1.0, seed.between(-1.0, 1.0)};
    const double pitch = window.height() < 120.0 ? 5.0 : 8.0;

    painter.save();
    QPainterPath outline;
    outline.addRoundedRect(window, radius, radius);
    painter.setClipPath(outline);
    painter.setPen(Qt::NoPen);
    if (on) {
        painter.save();
        painter.translate(window.center());
        // Stretches a unit box to the window's width and 1.6 times its height, so the glow becomes
        // an oval. The window's top and bottom cut it at about half of the gradient's radius, its
        // sides at about 0.8.
        painter.scale(window.width(), 1.6 * window.height());
        painter.fillRect(QRectF(-0.5, -0.5, 1, 1), lamp(group, turn));
        painter.restore();
    } else {
        painter.fillRect(window, QColor(0xFF2A2730));
    }
    painter.setBrush(QColor(0xFF15121A));
    // Begins and ends two pitches outside, because a slat can bend by 1.6 pitches and would
    // otherwise leave a gap at the edge.
    for (double y = window.top() - 2 * pitch; y < window.bottom() + 2 * pitch; y += pitch) {
        painter.drawPath(slat(window, y, pitch, opening, variant));
    }
    painter.restore();
}

void paintCones(QPainter& painter, const QRectF& window, double radius, Figure cabinet, bool on) {
    const int cones = cabinet == Figure::OneCone ? 1 : cabinet == Figure::TwoCones ? 2 : 4;
    const int rows = cones == 4 ? 2 : 1, columns = cones == 1 ? 1 : 2;
    // The tighter direction decides. Four cones in a window of 200 by 100 are min(46.5, 92) = 46.5
    // across, with their centres 56.7 apart sideways.
    const double size = std::min(0.93 * window.height() / rows, 0.46 * window.width());
    const double step = cones == 4 ? 1.22 * size : 1.12 * size;

    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0xFF131016));
    painter.drawRoundedRect(window, radius, radius);
    // Set after the box is painted, so that only the cones grow dim.
    painter.setOpacity(on ? 1.0 : 0.45);
    for (int cone = 0; cone < cones; ++cone) {
        // Cones are counted row by row, with offsets around the middle. The third of four has
        // column 0 and row 1, so it goes half a step left and 0.51 of its size down; a single cone
        // stays in the centre.
        const QPointF centre =
            window.center() + QPointF((cone % columns - 0.5 * (columns - 1)) * step,
                                      (cone / columns - 0.5 * (rows - 1)) * 1.02 * size);
        const double r = size / 2;
        // The lower limit keeps the rim visible on small cones: at r = 10 it is 1.5 instead of
        // 0.8.
        painter.setPen(QPen(QColor(0xFFC2A48C), std::max(1.5, 0.08 * r)));
        painter.setBrush(QColor(0xFF453630));
        painter.drawEllipse(centre, r - 1, r - 1);
        painter.setPen(QPen(QColor(0xFF776554), std::max(1.0, 0.05 * r)));
        painter.setBrush(Qt::NoBrush);
        for (const double ring : {0.8, 0.64, 0.48, 0.33}) {
            painter.drawEllipse(centre, ring * r, ring * r);
        }
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(0xFF977962));
        painter.drawEllipse(centre, 0.23 * r, 0.23 * r);
    }
    painter.setOpacity(1.0);
}
