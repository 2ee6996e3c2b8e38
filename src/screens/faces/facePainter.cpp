/*
 * Draws a face in the form that the request asks for. paintFace chooses the way: figures with a
 * window get a case with a picture, cones or a lamp, and the rest get an enamel ground with a
 * large shape, a wave with its companions, and dots for the controls. What is off becomes a dark
 * slab, with or without a straight string. Ground and wave each draw from a seed of their own,
 * made from the request's key. String height and amplitude are worked out from the size where the
 * request leaves them negative.
 */
#include "screens/faces/facePainter.h"

#include <QPainter>
#include <QPainterPath>
#include <algorithm>

#include "screens/faces/Seed.h"
#include "screens/faces/figures.h"
#include "screens/theme/palette.h"

namespace {
constexpr double kStringHeight = 0.72;  // of a tile, from its top
constexpr double kAmplitude = 0.2;      // of a tile's height
constexpr double kDot = 3.25;           // the radius of those that stand for controls

QPainterPath rounded(const QRectF& box, double radius) {
    QPainterPath path;
    path.addRoundedRect(box, radius, radius);
    return path;
}

QColor faded(QColor color, double alpha) {
    color.setAlphaF(float(alpha));
    return color;
}

double stringY(const FaceRequest& request) {
    // A negative value means that none was given. Rounding puts the string on a whole unit: on a
    // tile 90 high it lies at 65.
    return request.stringY >= 0.0 ? request.stringY
                                  : std::round(kStringHeight * request.size.height());
}

/// The middle of the dots, below the lettering.
double dotsY(const FaceRequest& request) {
    // Never so high that a dot reaches into the headroom, even on a low tile.
    return std::max(0.35 * request.size.height(), request.headroom + kDot);
}

/// On a tile, the wave stays below the dots.
double amplitudeOf(const FaceRequest& request) {
    if (request.amplitude >= 0.0) return request.amplitude;
    const double wanted = kAmplitude * request.size.height();
    if (request.controls == 0) return wanted;
    // Two radii stay free between the middle of the dots and a wave of full height. With height
    // 100 and headroom 50 the string lies at 72 and the dots at 53.25, which leaves 12.25 of the
    // wanted 20. Without room the wave goes flat.
    return std::clamp(stringY(request) - dotsY(request) - 2 * kDot, 0.0, wanted);
}

/// One large shape over the ground: a disc, a slope, bands, rings, or the half below the string.
QPainterPath largeShape(Seed& seed, const QRectF& slab, double string) {
    const double w = slab.width(), h = slab.height();
    // Keeps radii from growing with the width alone on a wide, low slab: 400 by 100 counts as 160.
    const double unit = std::min(w, 1.6 * h);
    QPainterPath shape;
    // Lets the three concentric circles of the rings alternate: filled up to 0.36, empty up to
    // 0.62, filled up to 0.88.
    shape.setFillRule(Qt::OddEvenFill);
    switch (seed.pick(5)) {
        case 0: {
            const double radius = seed.between(0.45, 0.62) * unit;
            shape.addEllipse(QPointF(seed.between(0.55, 0.8) * w, string), radius, radius);
            break;
        }
        case 1: {
            const double left = seed.between(0.8, 0.95), right = seed.between(0.25, 0.4);
            shape.addPolygon(QPolygonF({QPointF(0, left * h), QPointF(w, right * h),
                                        slab.bottomRight(), slab.bottomLeft()}));
            shape.closeSubpath();
            break;
        }
        case 2: {
            const double start = seed.between(0.15, 0.25);
            for (int i = 0; i < 3; ++i) {
                // From a start of 0.2 the bands begin at 0.2, 0.45 and 0.7 of the width and are
                // 0.1, 0.13 and 0.16 wide. Even from 0.25 the last one ends at 0.91, inside the
                // slab.
                shape.addRect(QRectF((start + 0.25 * i) * w, 0, (0.1 + 0.03 * i) * w, h));
            }
            break;
        }
        case 3: {
            const QPointF centre(seed.between(0.4, 0.9) * w, h);
            for (const double radius : {0.36, 0.62, 0.88}) {
                shape.addEllipse(centre, radius * unit, radius * unit);
            }
            break;
        }
        // The path stays empty, which is the sign for paintGround to fill from the string down
        // instead.
        default: break;  // the half below the string, in its own colour
    }
    return shape;
}

void paintGround(QPainter& painter, const FaceRequest& request, const Enamel& enamel, Seed& seed) {
    const QRectF all(QPointF(0, 0), request.size);
    const QRectF slab = all.adjusted(0, 0, 0, -request.lip);
    const QPainterPath outline = rounded(slab, request.radius);
    painter.setPen(Qt::NoPen);
    // The lip is what stays in view of the whole box once the shorter slab is painted over it.
    if (request.lip > 0.0) painter.fillPath(rounded(all, request.radius), enamel.deep);
    QLinearGradient ground(slab.topLeft(), slab.bottomLeft());
    ground.setColorAt(0.0, enamel.mid);
    ground.setColorAt(1.0, enamel.ground);
    painter.fillPath(outline, ground);

    // A shape may reach past the slab, and no clip is set here, so it is cut with the outline
    // before it is filled.
    const QPainterPath shape = largeShape(seed, slab, stringY(request));
    if (!request.picture.isNull()) {
        paintPicture(painter, outline, request.picture, true);
        painter.fillPath(outline, faded(enamel.deep, 0.68));  // lettering is read even on white
    } else if (shape.isEmpty()) {
        QPainterPath below;
        below.addRect(slab.adjusted(0, stringY(request), 0, 0));
        painter.fillPath(below.intersected(outline), faded(enamel.deep, 0.5));
    } else {
        painter.fillPath(shape.intersected(outline), faded(enamel.form, 0.5));
    }
    // The edge that catches the light.
    const double edge = all.width() - 2 * request.radius;
    painter.fillRect(QRectF(request.radius, 0, edge, 1), faded(enamel.line, 0.5));
    painter.fillRect(QRectF(request.radius, 1, edge, 1), faded(enamel.line, 0.2));
}

void paintWave(QPainter& painter, const FaceRequest& request, const Enamel& enamel, Seed& seed) {
    if (request.stringWidth <= 0.0) return;
    const Drawing figure = drawingOf(request.figure);
    // Shape first, then the number of companions: both come from one seed, so another order would
    // give the same key another wave.
    const WaveShape shape = shapeOf(figure, seed);
    const int companions = 5 + seed.pick(6);
    const double amplitude = amplitudeOf(request);
    const double length = request.size.width() - request.stringFrom;
    const auto string = [&](int j) {
        const double t = double(j) / companions;
        QPolygonF line;
        // Runs up to one unit further so that a length with a fraction is covered to its end:
        // 100.5 gets a last point at 101. There x is held at 1, because some waves raise 1 - x to
        // a fractional power, which is NaN below zero.
        for (double along = 0.0; along < length + 1.0; along += 1.0) {
            const double x = std::min(along / length, 1.0);
            // Waves count upwards as positive, while y grows downwards, hence the minus.
            line << QPointF(request.stringFrom + along,
                            stringY(request) - amplitude * displacement(figure, shape, x, t, j));
        }
        return line;
    };
    const double thin = request.stringWidth / 1.35;
    const auto pen = [&](const QColor& color, double width) {
        painter.setPen(QPen(color, width, Qt::SolidLine, Qt::FlatCap, Qt::RoundJoin));
    };
    painter.setBrush(Qt::NoBrush);
    // From the farthest to the nearest, so that the nearest lie on top. With five companions the
    // opacity rises from 0.3 to 0.66 and the width from 0.45 to 0.69 of `thin` on the way.
    for (int j = companions; j > 0; --j) {
        const double t = double(j) / companions;
        pen(faded(enamel.line, 0.75 - 0.45 * t), thin * (0.75 - 0.3 * t));
        painter.drawPolyline(string(j));
    }
    const QPolygonF first = string(0);
    // A wide string has a faint glow under it, 12.8 across for a string of 4.
    if (request.stringWidth > 3.5) {
        pen(faded(palette::light, 0.16), 3.2 * request.stringWidth);
        painter.drawPolyline(first);
    }
    // Off is possible only in the Wave form here; paintFace sends the others to paintOff.
    pen(request.on ? QColor(palette::light) : enamel.line, request.stringWidth);
    painter.drawPolyline(first);
}

/// A dot for each control, below the name.
void paintControls(QPainter& painter, const FaceRequest& request, const QColor& rim) {
    constexpr double step = 13.0;
    painter.setPen(QPen(rim, 1.5));
    painter.setBrush(QColor(palette::ink));
    // Eight dots at most, however many controls there are. With a radius of 20 they lie at 18.8,
    // 31.8, 44.8 and so on.
    for (int control = 0; control < std::min(request.controls, 8); ++control) {
        painter.drawEllipse(QPointF(0.94 * request.radius + control * step, dotsY(request)), kDot,
                            kDot);
    }
}

/// Lifted from the string, which passes under it straight; not where a `line` has no colour.
void paintOff(QPainter& painter, const FaceRequest& request, const QColor& outline,
              const QColor& line) {
    const double width = request.form == FaceRequest::Panel ? 3.0 : 2.0;
    const QRectF slab = QRectF(QPointF(0, 0), request.size).adjusted(0, 0, 0, -request.lip);
    painter.setPen(QPen(outline, width));
    painter.setBrush(QColor(palette::floor));
    // Half of a pen's width falls outside the path it follows, so this keeps the border within the
    // slab.
    const double inset = width / 2;
    painter.drawRoundedRect(slab.adjusted(inset, inset, -inset, -inset), request.radius,
                            request.radius);
    if (!line.isValid() || request.stringWidth <= 0.0) return;
    const auto straight = [&](double thickness, const QColor& color) {
        painter.fillRect(QRectF(request.stringFrom, stringY(request) - thickness / 2,
                                slab.width() - request.stringFrom, thickness),
                         color);
    };
    // A tile gets a line of 2 whatever the request's string width. Other forms show the lit
    // string, with the wide glow painted first so that it lies below.
    if (request.form == FaceRequest::Tile) return straight(2, line);
    straight(3.5 * request.stringWidth, faded(palette::light, 0.14));
    straight(request.stringWidth, palette::light);
}

void paintWindow(QPainter& painter, const FaceRequest& request, const QRectF& window,
                 double radius) {
    // A picture takes the place of cones and lamp alike.
    if (!request.picture.isNull()) {
        paintPicture(painter, rounded(window, radius), request.picture, request.on);
    } else if (isCabinet(request.figure)) {
        paintCones(painter, window, radius, request.figure, request.on);
    } else {
        paintLamp(painter, window, radius, request.key, request.figure, request.on);
    }
}

void paintCase(QPainter& painter, const FaceRequest& request) {
    const QRectF all(QPointF(0, 0), request.size);
    const QRectF slab = all.adjusted(0, 0, 0, -request.lip);
    // Stays in view at the lip; the lacquer goes over the rest.
    painter.fillPath(rounded(all, request.radius), QColor(0, 0, 0, 90));
    QLinearGradient lacquer(slab.topLeft(), slab.bottomLeft());
    lacquer.setColorAt(0.0, 0xFF322B38);
    lacquer.setColorAt(1.0, 0xFF211C26);
    painter.setPen(QPen(QColor(0xFF4A4053), 1));
    painter.setBrush(lacquer);
    painter.drawRoundedRect(slab.adjusted(0.5, 0.5, -0.5, -0.5), request.radius, request.radius);
    // A panel stays a bare case, without the window.
    if (request.form == FaceRequest::Panel) return;
    const QRectF window = slab.adjusted(6, request.headroom, -6, -6);
    // Less by the margin of 6, so that the window's corners run parallel to those of the case: 14
    // gives 8. The floor of 4 keeps them round on small radii.
    paintWindow(painter, request, window, std::max(request.radius - 6, 4.0));
}
}  // namespace

void paintFace(QPainter& painter, const FaceRequest& request) {
    painter.setRenderHint(QPainter::Antialiasing);
    if (request.form == FaceRequest::Window) {
        return paintWindow(painter, request, QRectF(QPointF(0, 0), request.size), request.radius);
    }
    // The Wave form passes by, so even a figure with a window gets a string there.
    if (hasWindow(request.figure) && request.form != FaceRequest::Wave) {
        if (request.on) return paintCase(painter, request);
        const bool tile = request.form == FaceRequest::Tile;
        return paintOff(painter, request, palette::edge, tile ? QColor(palette::rule) : QColor());
    }
    const Enamel enamel = FaceProvider::enamel(request.key, request.category);
    // With a seed apart from the ground's, the wave doesn't depend on what the ground draws, and
    // the Wave form shows the same shape of wave as the full face of that key.
    Seed waveSeed(request.key.toUtf8() + '~');
    if (request.form == FaceRequest::Wave) return paintWave(painter, request, enamel, waveSeed);
    if (!request.on) {
        const bool panel = request.form == FaceRequest::Panel;
        return paintOff(painter, request, panel ? enamel.mid : enamel.ground, enamel.mid);
    }
    Seed groundSeed(request.key.toUtf8() + '_');
    paintGround(painter, request, enamel, groundSeed);
    paintWave(painter, request, enamel, waveSeed);
    paintControls(painter, request, enamel.line);
}
