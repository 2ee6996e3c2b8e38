/*
 * Draws an icon from a small text language of moves, lines, curves, circles, arcs and rounded
 * rectangles. A table gives each name two texts, one for strokes and one for filled shapes.
 * Painting fits a box of 24 into the item, looks the name up, turns both texts into paths and
 * draws the fills over the strokes. The texts are parsed anew with each painting, and a change of
 * a property only asks for one. A name that isn't in the table paints nothing.
 */
#include "screens/theme/Icon.h"

#include <QPainter>
#include <QPainterPath>
#include <sstream>

#include "screens/theme/palette.h"

namespace {
/// In a box of 24. M x y: begin; L x y: line; C: curve with two handles; Z: close; O x y r: circle;
/// A x y r from sweep: arc in degrees against the clock; R x y w h r: rounded rectangle.
struct Drawing {
    const char* name;
    // Stroked with the line width of the icon and left hollow, even where a shape is closed.
    const char* lines;
    // Filled with the colour of the icon, whatever its line width.
    const char* fills;
};

// An open box that "import" and "share" have in common. The compiler joins it to the text before
// it, and the space at its front keeps the two apart.
#define TRAY " M 4 13 L 4 20.5 L 20 20.5 L 20 13"

// clang-format off
constexpr Drawing kDrawings[] = {
    {"chain",    "R 4.8 8.3 5.6 10.4 1.8 R 13.7 3.7 5.7 15 1.8 M 1 15.7 L 4.8 15.7 M 10.4 15.7 L 13.7 15.7 M 19.4 15.7 L 23 15.7", ""},
    {"song",     "M 8.3 17.2 L 8.3 4.3 L 18.7 2.2 L 18.7 15 O 5.6 17.2 2.6 O 16.1 15 2.6", ""},
    {"looper",   "A 12 11.5 8.3 30 -295 M 8.8 0.8 L 13.4 3.3 L 9.3 6.9", ""},
    {"tracks",   "M 3.8 2.4 L 3.8 20.7 M 9.2 2.4 L 9.2 20.7 M 14.7 2.4 L 14.7 20.7 M 20.1 2.4 L 20.1 20.7",
                 "O 3.8 6.7 2.2 O 9.2 14.3 2.2 O 14.7 8.9 2.2 O 20.1 16.5 2.2"},
    {"tuner",    "M 7.5 1.6 L 7.5 9 C 7.5 11.8 9.4 13.5 12 13.5 C 14.6 13.5 16.5 11.8 16.5 9 L 16.5 1.6 M 12 13.5 L 12 21.4", ""},
    {"cloud",    "M 6.5 18.2 C 3.9 18.2 2.2 16.2 2.2 13.9 C 2.2 11.7 3.7 9.9 5.8 9.5 C 6.3 5.9 8.9 3.5 12.2 3.5 C 15.4 3.5 17.6 6 17.1 9.5 C 20 9.5 21.9 11.5 21.9 13.9 C 21.9 16.3 20.2 18.2 17.7 18.2 Z", ""},
    {"live",     "M 7.5 2.4 L 16.5 2.4 L 18.6 8.9 L 5.4 8.9 Z M 6.8 12.7 L 3.8 20.3 M 12 12.7 L 12 20.3 M 17.2 12.7 L 20.2 20.3", ""},
    {"settings", "M 2.8 6.6 L 21.2 6.6 M 2.8 17 L 21.2 17", "O 15 6.6 2.9 O 8.4 17 2.9"},

    {"play",     "", "M 7.5 4.5 L 19 12 L 7.5 19.5 Z"},
    {"pause",    "", "R 5.5 3.5 4 17 1 R 14.5 3.5 4 17 1"},
    {"stop",     "", "R 4.5 4.5 15 15 2"},
    {"record",   "", "O 12 12 9"},
    {"start",    "M 4.5 4 L 4.5 20", "M 20 4 L 9 12 L 20 20 Z"},
    {"back",     "", "M 11.5 5 L 2.5 12 L 11.5 19 Z M 21.5 5 L 12.5 12 L 21.5 19 Z"},
    {"forward",  "", "M 12.5 5 L 21.5 12 L 12.5 19 Z M 2.5 5 L 11.5 12 L 2.5 19 Z"},
    {"overdub",  "O 8.5 12 6 O 15.5 12 6", ""},

    {"left",     "M 15.5 4.5 L 8 12 L 15.5 19.5", ""},
    {"right",    "M 8.5 4.5 L 16 12 L 8.5 19.5", ""},
    {"up",       "M 4.5 15.5 L 12 8 L 19.5 15.5", ""},
    {"down",     "M 4.5 8.5 L 12 16 L 19.5 8.5", ""},
    {"close",    "M 4.5 4.5 L 19.5 19.5 M 19.5 4.5 L 4.5 19.5", ""},
    {"check",    "M 4 12.8 L 9.3 18 L 20 6.5", ""},
    {"plus",     "M 12 4 L 12 20 M 4 12 L 20 12", ""},
    {"minus",    "M 4 12 L 20 12", ""},

    {"mute",     "M 3.3 8.8 L 7 8.8 L 12.5 4.1 L 12.5 19.9 L 7 15.2 L 3.3 15.2 Z M 16.5 9 L 22.5 15 M 22.5 9 L 16.5 15", ""},
    {"folder",   "M 3 5 L 9 5 L 11.5 8 L 21 8 L 21 19.5 L 3 19.5 Z", ""},
    {"copy",     "R 3.2 3.2 11 11 2.5 R 9.3 9.3 11 11 2.5", ""},
    {"move",     "M 3 12 L 21 12 M 14.5 5.5 L 21 12 L 14.5 18.5", ""},
    {"trash",    "M 3 6.5 L 21 6.5 M 8.5 6.5 L 8.5 3.2 L 15.5 3.2 L 15.5 6.5 M 5.5 6.5 L 7.3 20.5 L 16.7 20.5 L 18.5 6.5", ""},
    {"undo",     "M 9 3 L 3 9 L 9 15 M 3 9 L 16 9 C 19 9 21.5 11.5 21.5 14.7 C 21.5 18 19 20.5 16 20.5 L 8.5 20.5", ""},
    {"import",   "M 12 2.5 L 12 15 M 7 10.3 L 12 15.3 L 17 10.3" TRAY, ""},
    {"share",    "M 12 15 L 12 3 M 7 7.7 L 12 2.7 L 17 7.7" TRAY, ""},
    {"edit",     "M 4 20 L 5 15.5 L 16.5 4 L 20 7.5 L 8.5 19 Z", ""},
    {"search",   "O 10.5 10.5 6.8 M 15.6 15.6 L 21 21", ""},
    {"sound",    "M 2 12.5 L 6 12.5 L 8.5 4.5 L 12 20 L 15 7.5 L 17.3 15 L 19 12.5 L 22 12.5", ""},
    {"touch",    "O 12 9.5 3 A 12 9.5 7.6 -42 264 M 12 12.5 L 12 22", ""},
    {"plug",     "M 8 2.5 L 8 8 M 16 2.5 L 16 8 M 4 8 L 20 8 C 20 13.5 17 17 12 17 C 7 17 4 13.5 4 8 M 12 17 L 12 21.5", ""},
    {"person",   "O 12 7.5 4.4 M 4.5 20 C 6 15.7 8.6 13.8 12 13.8 C 15.4 13.8 18 15.7 19.5 20", ""},
    {"info",     "O 12 12 9.5 M 12 11 L 12 16.8", "O 12 7.4 1.3"},
};
// clang-format on

QPainterPath parse(const char* text) {
    QPainterPath path;
    std::istringstream in(text);
    // The table writes its fractions with a point. A global locale with a decimal comma would
    // otherwise stop reading 20.5 at 20.
    in.imbue(std::locale::classic());
    // Gives 0 when no number can be read. The stream has then failed, which also ends the loop
    // over the commands.
    const auto next = [&in] {
        double number = 0.0;
        in >> number;
        return number;
    };
    const auto point = [&next] {
        // x is read in a statement of its own, since C++ doesn't fix the order in which the
        // arguments of a call are evaluated, and x and y could change places.
        const double x = next();
        return QPointF(x, next());
    };
    // Reading a char skips the spaces before it, so each round starts at the next command letter.
    for (char command = 0; in >> command;) {
        if (command == 'Z') {
            path.closeSubpath();
            // Z has no numbers; reading a point here would run into the next command.
            continue;
        }
        // Each command but Z starts with a point in absolute coordinates: the target of M and L,
        // the first handle of C, the centre of O and A, the top left corner of R.
        const QPointF at = point();
        switch (command) {
            case 'M': path.moveTo(at); break;
            case 'L': path.lineTo(at); break;
            case 'C': {
                // The second handle has to be read before the end point, in the order of the text.
                const QPointF handle = point();
                path.cubicTo(at, handle, point());
                break;
            }
            case 'O': {
                const double radius = next();
                path.addEllipse(at, radius, radius);
                break;
            }
            case 'A': {
                const double radius = next(), from = next();
                // Qt takes an arc by the square around its circle: A 12 11.5 8.3 has its corner at
                // 3.7, 3.2 and sides of 16.6.
                const QRectF box(at - QPointF(radius, radius), QSizeF(2 * radius, 2 * radius));
                // Without this move, arcTo would first draw a line from the current point to the
                // start of the arc. A negative sweep runs clockwise: from 30 by -295 the looper's
                // arc ends at -265, just left of the top.
                path.arcMoveTo(box, from);
                path.arcTo(box, from, next());
                break;
            }
            case 'R': {
                // Width and height are a pair of numbers like any point, so the same reader
                // serves.
                const QPointF size = point();
                const double radius = next();
                path.addRoundedRect(QRectF(at, QSizeF(size.x(), size.y())), radius, radius);
                break;
            }
        }
    }
    return path;
}
}  // namespace

Icon::Icon(QQuickItem* parent) : PaintedItem(parent), m_color(palette::text) {
    setImplicitSize(24, 24);
    setAntialiasing(true);
    // The properties write their members directly, so this signal is what brings a new name,
    // colour or width to the screen.
    connect(this, &Icon::changed, this, [this] { update(); });
}

void Icon::paint(QPainter* painter) {
    // The shorter side counts, and the drawing is centred along the longer one. An item of 48 by
    // 30 gets a scale of 1.25: the drawing takes 30 by 30 and starts 9 from the left. The line
    // width grows with it, from 2 to 2.5.
    const double scale = std::min(width(), height()) / 24.0;
    painter->translate(width() / 2, height() / 2);
    painter->scale(scale, scale);
    painter->translate(-12, -12);
    const QPen pen(m_color, m_lineWidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
    for (const Drawing& drawing : kDrawings) {
        if (m_name != QLatin1String(drawing.name)) continue;
        // strokePath uses the pen it is given and no brush, so the painter's own pen and brush are
        // set only for the fills below.
        painter->strokePath(parse(drawing.lines), pen);
        painter->setBrush(m_color);
        // A thin outline with round joins takes the sharpness from filled corners. It adds half a
        // unit on each side: the record dot with radius 9 reaches out to 9.5.
        painter->setPen(QPen(m_color, 1.0, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter->drawPath(parse(drawing.fills));
    }
}
