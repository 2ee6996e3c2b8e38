#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <optional>

#include "screens/touch/targets.h"

class QPointerEvent;

/// Further than a finger or a mouse may slip during a tap.
bool hasSlid(QPointF from, QPointF to);
/// Whether two taps there can be a double tap.
bool isSamePlace(QPointF first, QPointF second);
/// The list that a finger scrolls, or the panel whose page it turns, if it began on this item.
QQuickItem* slideTaker(const QQuickItem& item);

/// What counts as a tap in a window, by finger and by mouse, whatever control it meets:
/// - What slid isn't a tap, nor what rested for 2 s. A button lets such a finger go, and a list
///   around it may scroll.
/// - What has just appeared can't be pressed. For a moment after each tap, and after a menu or a
///   question has opened, a press reaches only what lay there before. Keys that are `inTime` with
///   the music are reached at once, unless by the second tap of two.
/// - A finger that rests, such as the thumb that holds a tablet, takes nothing from the others.
class TapLaw : public QObject {
public:
    explicit TapLaw(QQuickWindow& window);

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void followPopups();
    void press(const QPointerEvent& event, const QEventPoint& finger);
    bool isLate(const QPointerEvent& event, const QEventPoint& finger,
                const std::vector<Target>& now) const;
    void letGo(QPointerEvent& event, const QEventPoint& finger) const;
    bool partFingers(QPointerEvent& event);

    QQuickWindow& m_window;
    std::vector<Target> m_before;  // when the last tap came
    QPointF m_tappedAt;
    std::optional<quint64> m_tapTimeMs;  // on the clock of the events
    QElapsedTimer m_changed;             // since a tap was answered, or a popup opened
    qsizetype m_popups = 0;
    QList<int> m_late;  // fingers whose press reached nothing
    bool m_passesOn = false;
};
