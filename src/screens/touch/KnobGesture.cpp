#include "screens/touch/KnobGesture.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "screens/touch/KnobValue.h"

namespace {
constexpr double kShortest = 0.01;  // seconds between two moves that count
constexpr double kStroke = 12.0;    // pixels whose direction can be told
constexpr double kRound = 20.0;     // degrees of a bend that is no accident
constexpr double kSweep = 270.0;    // degrees from stop to stop

double length(QPointF vector) { return std::hypot(vector.x(), vector.y()); }

/// Clockwise, in degrees.
double angleOf(QPointF vector) {
    return std::atan2(vector.y(), vector.x()) * 180.0 / std::numbers::pi;
}
}  // namespace

QPointF KnobGesture::fromCentre(QPointF at) const {
    return at - QPointF(m_size.width() / 2, m_size.height() / 2);
}

void KnobGesture::begin(const KnobValue& knob, QStringView method, QSizeF size, double screenHeight,
                        QPointF at, double now) {
    m_guesses = method == u"AutoDetect";
    m_way = m_guesses || method == u"LinearVertical" ? Way::Push
            : method == u"Rotary"                    ? Way::Turn
            : method == u"VerticalAssisted"          ? Way::Upright
            : method == u"HorizontalAssisted"        ? Way::Level
                                                     : Way::None;
    m_sidestep.begin(at, now, m_guesses ? std::max(48.0, size.height() / 2) : 0.0);
    m_size = size;
    m_screenHeight = std::max(screenHeight, 1.0);
    m_start = m_finger = m_pushed = m_mark = at;
    m_startTime = m_pushTime = now;
    m_startPosition = m_reached = knob.position();
    m_stroke = {};
    m_bent = m_round = 0.0;
}

void KnobGesture::move(KnobValue& knob, QPointF at, double now) {
    if (hasGuide()) return slide(knob, at, now);
    turnTo(at);
    if (m_guesses && goesRound(at)) {  // and is followed from the start
        m_guesses = false;
        m_way = Way::Turn;
        m_sidestep.stay();
    }
    if (!m_sidestep.stays(at, now)) return;
    if (m_way == Way::Turn) return void(knob.setPosition(m_reached));
    if (m_way == Way::Push && now - m_pushTime > kShortest) push(knob, at, now);
}

void KnobGesture::goOn(double before, double position) {
    m_startPosition += position - before;
    m_reached = position;
}

/// At a stop it slips, and turns back at once.
void KnobGesture::turnTo(QPointF at) {
    const double way = angleOf(fromCentre(at)) - angleOf(fromCentre(m_finger));
    const double turned = std::remainder(way, 360.0);
    // Across the middle isn't round it.
    if (std::abs(turned) < 90.0) m_reached = std::clamp(m_reached + turned / kSweep, 0.0, 1.0);
    m_finger = at;
}

/// A push may lean, and pass the middle on any side, but it stays straight. On the way round the
/// middle each stroke bends by as much as the arm from there turns.
bool KnobGesture::goesRound(QPointF at) {
    const QPointF stroke = at - m_mark, arm = fromCentre((at + m_mark) / 2);
    if (length(stroke) <= kStroke) return false;
    if (!m_stroke.isNull()) {
        const double bent = std::remainder(angleOf(stroke) - angleOf(m_stroke), 180.0);
        const double round = std::remainder(angleOf(arm) - angleOf(m_arm), 360.0);
        if (bent * round > 0.0) m_bent += std::min(std::abs(bent), std::abs(round));
        m_round += std::abs(round);
    }
    m_mark = at;
    m_stroke = stroke;
    m_arm = arm;
    return m_bent > std::max(kRound, 0.6 * m_round);
}

void KnobGesture::push(KnobValue& knob, QPointF at, double now) {
    if (knob.stepped()) {
        const double way = (m_start.y() - at.y()) / std::max(m_size.height(), 1.0);
        knob.setPosition(m_startPosition + 0.5 * way);
    } else {
        const double way = (m_pushed.y() - at.y()) * 2.0 / m_screenHeight;
        const double speed = std::abs(way) / (now - m_pushTime);
        knob.setPosition(knob.position() + std::clamp(speed, 1.0, 2.0) * way);
    }
    m_pushed = at;
    m_pushTime = now;
}

/// Only the way along the scale counts: a finger that moves aside as well would turn it back else.
/// Beyond an end, it takes the scale along.
void KnobGesture::slide(KnobValue& knob, QPointF at, double now) {
    if (now - m_startTime <= kShortest) return;
    const double way = along(at) - along(m_finger);
    m_finger = at;
    m_reached = std::clamp(m_reached + way / scaleLength(), 0.0, 1.0);
    knob.setPosition(m_reached);
}

double KnobGesture::scaleLength() const {
    const QPointF arm = fromCentre(m_finger);
    const double away = std::abs(m_way == Way::Upright ? arm.x() : arm.y());
    return 2.0 * std::max({away, m_size.width() / 2, 1.0});
}

std::array<QLineF, 5> KnobGesture::guide() const {
    const double low = along(m_finger) - m_reached * scaleLength(), high = low + scaleLength();
    const auto point = [&](double along, double aside) {
        return m_way == Way::Upright ? QPointF(m_finger.x() + aside, -along)
                                     : QPointF(along, m_finger.y() + aside);
    };
    const auto tick = [&](double along) { return QLineF(point(along, -5.0), point(along, 5.0)); };
    return {QLineF(QPointF(m_size.width() / 2, m_size.height() / 2), m_finger),
            QLineF(point(low, 0.0), point(high, 0.0)), tick(low), tick(high),
            tick((low + high) / 2)};
}
