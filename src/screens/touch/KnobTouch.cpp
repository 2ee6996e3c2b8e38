/*
 * Links a knob's owner to the finger, wheel and keys that turn it. Each of these turns changes
 * m_knob first and then goes through report, which tells the owner only if the value has become
 * another one. What the owner sets comes in through setValue and show, and emits no moved. Inside,
 * a smooth knob runs from 0 to 1, so toKnob converts on the way in and value() on the way out.
 */
#include "screens/touch/KnobTouch.h"

#include <QQuickWindow>
#include <QScopedValueRollback>
#include <algorithm>
#include <cmath>

/// A smooth knob runs from 0 to 1 inside, a stepped one holds the owner's own values.
double KnobTouch::toKnob(double value) const {
    if (m_knob.stepped()) return value;
    // From -12 to 12, a value of -6 becomes 6 / 24 = 0.25. An empty range gives 0 instead of a
    // division by zero.
    return m_to == m_from ? 0.0 : (value - m_from) / (m_to - m_from);
}

qreal KnobTouch::value() const {
    return m_knob.stepped() ? m_knob.value() : m_from + (m_to - m_from) * m_knob.value();
}

void KnobTouch::setValue(qreal value) {
    m_asked = value;
    // What was just asked for comes back, perhaps rounded: the finger is ahead of it.
    if (isPressed() && std::abs(value - this->value()) < 1e-5 * std::abs(m_to - m_from)) return;
    const double before = m_knob.position();
    show(value);
    if (isOvertaken()) m_gesture.goOn(before, m_knob.position());
}

void KnobTouch::show(double value) {
    m_knob.setValue(toKnob(value));
    emit positionChanged();
}

void KnobTouch::setFrom(qreal from) {
    m_from = from;
    show(m_asked);
}

void KnobTouch::setTo(qreal to) {
    m_to = to;
    // A value of 50 set while the range is still 0 to 1 is held at 1; once the end is 100, showing
    // it again gives 0.5.
    show(m_asked);
}

void KnobTouch::setStops(const QList<qreal>& stops) {
    m_stops = stops;
    std::vector<float> positions;
    for (qsizetype i = 0; i < stops.size(); ++i) {
        // Three stops lie at 0, 0.5 and 1. A single one lies at 0, as there is no gap to divide
        // by.
        positions.push_back(stops.size() < 2 ? 0.0f : float(i) / float(stops.size() - 1));
    }
    m_knob.setStops(std::move(positions), {stops.begin(), stops.end()});
    show(m_asked);
}

qreal KnobTouch::positionOf(qreal value) const {
    // The copy snaps to the stops as the knob would, while the knob itself stays put.
    KnobValue knob = m_knob;
    knob.setValue(toKnob(value));
    return knob.position();
}

// `before` is in the units of m_knob, so callers take it from m_knob.value() ahead of the change.
void KnobTouch::report(double before) {
    if (m_knob.value() == before) return;
    emit positionChanged();
    const QScopedValueRollback asking(m_isAsking, true);
    emit moved(value());
}

void KnobTouch::nudge(qreal way) {
    const double before = m_knob.value();
    const double stop = m_stops.size() < 2 ? 1.0 : 1.0 / double(m_stops.size() - 1);
    m_knob.setPosition(m_knob.position() + (m_knob.stepped() ? std::copysign(stop, way) : way));
    report(before);
}

void KnobTouch::began(QPointF at, double now) {
    const double screenHeight = window() ? window()->height() : 800.0;
    m_gesture.begin(m_knob, m_method, m_dial.size(), screenHeight, at - m_dial.topLeft(), now);
    emit guideChanged();
}

void KnobTouch::moved(QPointF at, double now) {
    const double before = m_knob.value();
    m_gesture.move(m_knob, at - m_dial.topLeft(), now);
    report(before);
    if (m_gesture.hasGuide()) emit guideChanged();
}

void KnobTouch::ended() { emit guideChanged(); }

void KnobTouch::onDoubleTap() {
    if (std::isnan(m_defaultValue)) return;
    const double before = m_knob.value();
    m_knob.setValue(toKnob(m_defaultValue));
    report(before);
}

void KnobTouch::wheelEvent(QWheelEvent* event) {
    const double notches = event->angleDelta().y() / 120.0;
    // A purely sideways scroll must end here: nudge would take the sign of zero as plus and turn a
    // stepped knob one stop up.
    if (notches == 0.0) return event->ignore();
    nudge(notches * (event->modifiers() & Qt::ShiftModifier ? 0.001 : 0.01));
    event->accept();
}

QVariantList KnobTouch::guide() const {
    if (!isPressed() || !m_gesture.hasGuide()) return {};
    QVariantList lines;
    for (const QLineF& line : m_gesture.guide()) {
        const QLineF here = line.translated(m_dial.topLeft());
        lines.append(QVariant(QVariantList{here.x1(), here.y1(), here.x2(), here.y2()}));
    }
    return lines;
}
