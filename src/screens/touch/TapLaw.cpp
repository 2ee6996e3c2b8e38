#include "screens/touch/TapLaw.h"

#include <QCoreApplication>
#include <QPointerEvent>
#include <QQuickItem>
#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

namespace {
constexpr int kNewMs = 400;  // so long a thing counts as new

double distance(QPointF a, QPointF b) { return QLineF(a, b).length(); }

/// A thumb that held the tablet is lifted.
bool hasRested(const QPointerEvent& event, const QEventPoint& finger) {
    return finger.state() == QEventPoint::Released && finger.timeHeld() > 2.0 &&
           event.deviceType() == QInputDevice::DeviceType::TouchScreen;
}

/// Sliders, handles and the like keep their finger wherever it goes.
bool isTapped(const QQuickItem& item) {
    return item.inherits("QQuickAbstractButton") ||
           (item.inherits("QQuickMouseArea") && !item.keepMouseGrab());
}

bool takesSlides(const QQuickItem* item) {
    return item->isVisible() && item->property("takesSlides").toBool();
}

bool scrolls(const QQuickItem& item) {
    return item.inherits("QQuickFlickable") && item.property("interactive").toBool();
}

/// While the toolkit's overlay shows anything, such as the value above a knob, it hands on touches
/// in the window's place, but doesn't take a lifted finger from those that hold it: a preset's
/// place would wait for that very finger from then on, or take its taps on a menu that lies over
/// it. It also keeps the wheel from a menu that lies over a form. This does all that.
class OverlayHelper : public QObject {
public:
    explicit OverlayHelper(QQuickItem& overlay) : QObject(&overlay), m_overlay(overlay) {
        overlay.window()->installEventFilter(this);
    }

private:
    bool eventFilter(QObject* window, QEvent* event) override {
        if (event->type() == QEvent::Wheel) {
            const auto& wheel = static_cast<QWheelEvent&>(*event);
            const QPointF at = m_overlay.mapFromScene(wheel.position());
            const QQuickItem* front = m_overlay.childAt(at.x(), at.y());
            if (!front || !front->inherits("QQuickPopupItem")) return false;
            window->event(event);
            return true;
        }
        if (event->type() != QEvent::TouchUpdate && event->type() != QEvent::TouchEnd) return false;
        if (!m_overlay.eventFilter(window, event)) return false;
        auto& touch = static_cast<QTouchEvent&>(*event);
        for (const QEventPoint& finger : touch.points()) {
            if (finger.state() != QEventPoint::Released) continue;
            touch.setExclusiveGrabber(finger, nullptr);
            touch.clearPassiveGrabbers(finger);
        }
        return true;
    }

    QQuickItem& m_overlay;
};
}  // namespace

QQuickItem* slideTaker(const QQuickItem& item) {
    for (QQuickItem* around = item.parentItem(); around; around = around->parentItem()) {
        if (scrolls(*around) || takesSlides(around)) return around;
        const QList<QQuickItem*> beside = around->childItems();
        const auto found = std::ranges::find_if(beside, takesSlides);
        if (found != beside.end()) return *found;
    }
    return nullptr;
}

bool hasSlid(QPointF from, QPointF to) { return distance(from, to) > 12.0; }
bool isSamePlace(QPointF first, QPointF second) { return distance(first, second) <= 36.0; }

TapLaw::TapLaw(QQuickWindow& window) : m_window(window) {
    qApp->installEventFilter(this);  // before the window's own filters, which close popups
    // Queued: what is told of as a new child isn't whole yet.
    connect(window.contentItem(), &QQuickItem::childrenChanged, this, &TapLaw::followPopups,
            Qt::QueuedConnection);
    followPopups();
}

/// They all lie in one item, which the toolkit makes for the first.
void TapLaw::followPopups() {
    for (QQuickItem* overlay : m_window.contentItem()->childItems()) {
        if (!overlay->inherits("QQuickOverlay")) continue;
        const auto count = [this, overlay] {
            const auto popups =
                std::ranges::count_if(overlay->childItems(), &QQuickItem::isVisible);
            if (popups > m_popups) m_changed.start();
            m_popups = popups;
        };
        disconnect(m_window.contentItem(), nullptr, this, nullptr);
        connect(overlay, &QQuickItem::visibleChildrenChanged, this, count);
        count();
        new OverlayHelper(*overlay);
    }
}

bool TapLaw::isLate(const QPointerEvent& event, const QEventPoint& finger,
                    const std::vector<Target>& now) const {
    // A mouse and a touch screen may have different clocks, and any clock wraps around after 49
    // days. Then an event seems earlier than the tap before it, and the difference is huge.
    const bool isNew = (m_tapTimeMs && event.timestamp() - *m_tapTimeMs < kNewMs) ||
                       (m_changed.isValid() && m_changed.elapsed() < kNewMs);
    const QPointF at = finger.scenePosition();
    const QQuickItem* item = frontTarget(now, at);
    if (!isNew || !item || item->property("awaited").toBool()) return false;
    // A menu's end uncovers what lay there all the time, and only its own second tap isn't meant
    // for that.
    if (isSamePlace(m_tappedAt, at)) return item != frontTarget(m_before, at);
    if (item->property("inTime").toBool()) return false;
    return std::ranges::none_of(m_before, [&](const Target& target) {
        return target.item == item && target.seen.contains(at);
    });
}

void TapLaw::press(const QPointerEvent& event, const QEventPoint& finger) {
    std::vector<Target> now = targetsIn(m_window);
    if (isLate(event, finger, now)) {
        m_late.append(finger.id());
    } else {
        m_before = std::move(now);
        m_tappedAt = finger.scenePosition();
        m_tapTimeMs = event.timestamp();
    }
}

void TapLaw::letGo(QPointerEvent& event, const QEventPoint& finger) const {
    const auto* item = qobject_cast<QQuickItem*>(event.exclusiveGrabber(finger));
    if (!item || !isTapped(*item)) return;
    // The toolkit only tells it, and it stops looking pressed, when another takes the finger.
    event.setExclusiveGrabber(finger, m_window.contentItem());
    event.setExclusiveGrabber(finger, slideTaker(*item));
}

/// Leaves out the late fingers, and tells of one that comes or goes apart from the others: the
/// toolkit's popups would listen to a thumb that rests on the edge, and to no other finger. Those
/// on one item stay together, or the keys on the screen would take the first to go for the last.
/// Returns false if the event can go on as it is.
bool TapLaw::partFingers(QPointerEvent& event) {
    const bool moves = std::ranges::none_of(event.points(), [](const QEventPoint& finger) {
        return finger.state() == QEventPoint::Pressed || finger.state() == QEventPoint::Released;
    });
    std::map<std::pair<int, QObject*>, QList<QEventPoint>> parts;
    qsizetype told = 0;
    for (const QEventPoint& finger : event.points()) {
        if (m_late.contains(finger.id())) continue;
        QObject* item = moves ? nullptr : event.exclusiveGrabber(finger);
        parts[{moves || item ? -1 : finger.id(), item}].append(finger);
        ++told;
    }
    if (parts.size() <= 1 && told == event.pointCount()) return false;
    m_passesOn = true;
    for (const auto& [_, fingers] : parts) {
        QTouchEvent part(event.type(), event.pointingDevice(), event.modifiers(), fingers);
        part.setTimestamp(event.timestamp());
        QCoreApplication::sendEvent(&m_window, &part);
    }
    m_passesOn = false;
    event.accept();  // or a touch would come again as a click
    return true;
}

bool TapLaw::eventFilter(QObject* watched, QEvent* event) {
    if (watched != &m_window || m_passesOn || !event->isPointerEvent()) return false;
    if (event->type() == QEvent::TouchCancel) m_late.clear();  // names no finger, but means all
    auto& fingers = static_cast<QPointerEvent&>(*event);
    for (const QEventPoint& finger : fingers.points()) {
        if (finger.state() == QEventPoint::Pressed) {
            // A double click comes after its own press.
            if (event->type() != QEvent::MouseButtonDblClick) press(fingers, finger);
        } else if (hasSlid(finger.scenePressPosition(), finger.scenePosition()) ||
                   hasRested(fingers, finger)) {
            letGo(fingers, finger);
        } else if (finger.state() == QEventPoint::Released && !m_late.contains(finger.id())) {
            m_tapTimeMs = fingers.timestamp();
            QMetaObject::invokeMethod(
                this, [this] { m_changed.start(); }, Qt::QueuedConnection);
        }
    }
    const bool parts = partFingers(fingers);
    for (const QEventPoint& finger : fingers.points()) {
        if (finger.state() == QEventPoint::Released) m_late.removeAll(finger.id());
    }
    return parts;
}
