#include "screens/touch/KnobGesture.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "screens/touch/KnobValue.h"

namespace {
constexpr double kShortest = 0.01;  // seconds between two moves that count
constexpr double kStroke = 20.0;    // pixels after which a guess is made
constexpr double kSweep = 270.0;    // degrees from stop to stop
constexpr double kGone = 48.0;      // pixels sideways after which a finger won't turn any more

double length(QPointF vector) { return std::hypot(vector.x(), vector.y()); }

/// Clockwise from straight up, -90 to 270 degrees.
double angleOf(QPointF vector) {
    const double angle = std::atan2(vector.y(), vector.x()) * 180.0 / std::numbers::pi - 270.0;
    return angle < 0.0 ? angle + 360.0 : angle;
}

double positionOf(double angle) {
    if (angle < 0.0) angle += 360.0;
    if (angle > 360.0) angle -= 360.0;
    return angle / kSweep;
}
}  // namespace

QPointF KnobGesture::fromCentre(QPointF at) const {
    return at - QPointF(m_size.width() / 2, m_size.height() / 2);
}

void KnobGesture::begin(const KnobValue& knob, QStringView method, QSizeF size, double screenHeight,
                        QPointF at, double now) {
    const bool any = method == u"AutoDetect";
    m_leaves = any ? Leaves::Perhaps : Leaves::No;
    m_size = size;
    m_screenHeight = std::max(screenHeight, 1.0);
    m_start = m_finger = at;
    m_startTime = now;
    m_startPosition = knob.position();
    m_vertical = {any || method == u"LinearVertical" ? 1.0 : 0.0, at, at, now};
    m_rotary = {any || method == u"Rotary" ? 1.0 : 0.0, at, angleOf(fromCentre(at))};
    m_turns = m_rotary.chance > m_vertical.chance;
    m_nearest = length(fromCentre(at));
    m_upright = {method == u"VerticalAssisted" ? 1.0 : 0.0, 0.0, 0.0, 0.0};
    m_level = {method == u"HorizontalAssisted" ? 1.0 : 0.0, 0.0, 0.0, 0.0};
    layScales(at);
}

void KnobGesture::move(KnobValue& knob, QPointF at, double now) {
    m_finger = at;
    if (m_leaves == Leaves::Perhaps) {
        m_leaves = guessLeaving(at);
        const QPointF way = at - m_start;  // without a jump where it took long to tell
        if (std::abs(way.x()) > std::abs(way.y())) m_rotary.angle = angleOf(fromCentre(at));
    }
    if (m_leaves != Leaves::No) return;
    const bool turns = m_rotary.chance > m_vertical.chance;
    m_nearest = std::min(m_nearest, length(fromCentre(at)));
    // Who went round is followed from the start. Who cut across only leaned: that would be a leap.
    const double outermost = std::max(length(fromCentre(m_start)), length(fromCentre(at)));
    if (turns && !m_turns && m_nearest < 0.9 * outermost) goOn(m_startPosition, knob.position());
    m_turns = turns;
    if (m_vertical.chance > 0.0 && now - m_vertical.lastTime > kShortest) {
        guessVertical(at);
        if (!turns) turnVertical(knob, at, now);
        m_vertical.last = at;
        m_vertical.lastTime = now;
    }
    if (m_rotary.chance > 0.0) {
        guessRotary(at);
        if (turns) turnRotary(knob, at);
    }
    if (!hasGuide() || now - m_startTime <= kShortest) return;
    layScales(at);
    knob.setPosition(m_upright.chance > 0.0 ? m_upright.positionOf(-at.y())
                                            : m_level.positionOf(at.x()));
}

void KnobGesture::goOn(double before, double position) {
    m_startPosition += position - before;
    // The finger may have gone round past a stop.
    m_rotary.angle = angleOf(fromCentre(m_finger)) + (m_startPosition - position) * kSweep;
}

/// Whoever goes round the cap from its top or bottom begins sideways too, but bends to its middle.
KnobGesture::Leaves KnobGesture::guessLeaving(QPointF at) const {
    const QPointF way = at - m_start, from = fromCentre(m_start);
    const bool bends = std::abs(from.y()) > std::abs(from.x()) && from.y() * way.y() < 0.0 &&
                       length(from) < 0.65 * m_size.height();
    if (length(way) < 4.0) return Leaves::Perhaps;
    if (std::abs(way.y()) > (bends ? 0.25 : 0.5) * std::abs(way.x())) return Leaves::No;
    return std::abs(way.x()) < kGone ? Leaves::Perhaps : Leaves::Yes;
}

void KnobGesture::guessVertical(QPointF at) {
    const QPointF stroke = at - m_vertical.mark;
    if (length(stroke) <= kStroke) return;
    const bool upright = std::abs(stroke.y() / (std::abs(stroke.x()) + 1.0)) > 2.0;
    // More than a rotary guess keeps that fails too: a push that only leans goes on.
    m_vertical.chance *= upright ? 1.2 : 0.7;
    m_vertical.mark = at;
}

void KnobGesture::guessRotary(QPointF at) {
    const QPointF stroke = at - m_rotary.mark;
    if (length(stroke) <= kStroke) return;
    const QPointF arm = fromCentre((at + m_rotary.mark) / 2);  // a circle stands square on it
    const double outwards = QPointF::dotProduct(stroke, arm) / std::max(length(arm), 1e-6);
    m_rotary.chance *= std::abs(outwards) < 10.0 ? 1.2 : 1.0 / 1.5;
    m_rotary.mark = at;
}

void KnobGesture::turnVertical(KnobValue& knob, QPointF at, double now) {
    if (knob.stepped()) {
        const double way = (m_start.y() - at.y()) / std::max(m_size.height(), 1.0);
        knob.setPosition(m_startPosition + 0.5 * way);
        return;
    }
    const double way = (m_vertical.last.y() - at.y()) * 2.0 / m_screenHeight;
    const double speed = std::abs(way) / (now - m_vertical.lastTime);
    knob.setPosition(knob.position() + std::clamp(speed, 1.0, 2.0) * way);
}

void KnobGesture::turnRotary(KnobValue& knob, QPointF at) const {
    const double angle = angleOf(fromCentre(at)) - m_rotary.angle + m_startPosition * kSweep;
    const double position = positionOf(angle);
    // Half the range at once: the finger went round past a stop.
    if (std::abs(position - knob.position()) < 0.5) knob.setPosition(position);
}

void KnobGesture::layScales(QPointF at) {
    const QPointF arm = fromCentre(at);
    layScale(m_upright, -at.y(), arm.x(), -m_size.height() / 2);
    layScale(m_level, at.x(), arm.y(), m_size.width() / 2);
}

/// `along` and `middle` grow with the value, `away` is the finger's distance from the knob's axis.
void KnobGesture::layScale(Guided& guided, double along, double away, double middle) const {
    const double half = std::max({std::abs(away), m_size.width() / 2, 1.0});
    guided.low = middle - 2.0 * half * m_startPosition + guided.shift;
    guided.high = middle + 2.0 * half * (1.0 - m_startPosition) + guided.shift;
    // A finger beyond an end takes the scale along.
    const double beyond = along - std::clamp(along, guided.low, guided.high);
    guided.shift += beyond;
    guided.low += beyond;
    guided.high += beyond;
}

std::array<QLineF, 5> KnobGesture::guide() const {
    const bool upright = m_upright.chance > 0.0;
    const Guided& guided = upright ? m_upright : m_level;
    const auto point = [&](double along, double aside) {
        return upright ? QPointF(m_finger.x() + aside, -along)
                       : QPointF(along, m_finger.y() + aside);
    };
    const auto tick = [&](double along) { return QLineF(point(along, -5.0), point(along, 5.0)); };
    return {QLineF(QPointF(m_size.width() / 2, m_size.height() / 2), m_finger),
            QLineF(point(guided.low, 0.0), point(guided.high, 0.0)), tick(guided.low),
            tick(guided.high), tick((guided.low + guided.high) / 2)};
}
