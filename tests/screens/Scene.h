#pragma once

#include <gtest/gtest.h>

#include <QPointingDevice>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QSignalSpy>
#include <QStyleHints>
#include <QTest>

#include "support/processorWait.h"

/// Lets the window work for so long. On a busy machine, where it gets less of that time, it has
/// more.
inline void giveTime(int ms) {
    while (ms > 0) {
        const double before = processorWaitMs();
        QTest::qWait(ms);
        ms = static_cast<int>(processorWaitMs() - before);
    }
}

/// While it lives, a tap is one however long a busy machine takes between press and release, and so
/// is a double tap.
struct PatientTaps {
    PatientTaps() { setIntervals(60'000); }
    ~PatientTaps() { setIntervals(-1); }  // the desktop's

private:
    static void setIntervals(int ms) {
        QGuiApplication::styleHints()->setMouseDoubleClickInterval(ms);
        QGuiApplication::styleHints()->setMousePressAndHoldInterval(ms);
    }
};

/// A window with a piece of QML in it, and fingers to touch it with.
class Scene {
public:
    /// `body` is one element, such as "Knob { }", after the usual imports. It finds the context by
    /// name.
    explicit Scene(const QByteArray& body, QSize size = {1280, 800},
                   const QVariantMap& context = {}) {
        for (const auto& [name, value] : context.asKeyValueRange()) {
            m_view.rootContext()->setContextProperty(name, value);
        }
        QQmlComponent component(m_view.engine());
        component.setData("import QtQuick\nimport Voxari\n" + body, QUrl("qrc:/Scene.qml"));
        auto* root = qobject_cast<QQuickItem*>(component.create());
        if (!root) throw std::runtime_error(component.errorString().toStdString());
        root->setParentItem(m_view.contentItem());
        root->setParent(&m_view);
        m_root = root;
        m_view.resize(size);
        m_view.show();
        m_view.requestActivate();
        if (!QTest::qWaitForWindowActive(&m_view)) throw std::runtime_error("no window");
    }

    /// Delegates wait for an event loop to delete them. One that outlived its engine would crash in
    /// its next animation step.
    ~Scene() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }

    QQuickItem& root() { return *m_root; }
    QQuickView& view() { return m_view; }
    QVariant get(const char* property) const { return m_root->property(property); }

    void press(QPoint at, int finger = 0) {
        m_touches.press(finger, at, &m_view);
        tellOf(finger);
        m_down.insert(finger);
    }
    /// Arrives with the next frame, as in life.
    void move(QPoint to, int finger = 0) {
        QSignalSpy frame(&m_view, &QQuickWindow::afterAnimating);
        m_touches.move(finger, to, &m_view);
        tellOf(finger);
        m_view.update();
        QTest::qWait(16);
        if (frame.isEmpty()) frame.wait();  // a busy machine takes longer
    }
    void release(QPoint at, int finger = 0) {
        m_down.remove(finger);
        m_touches.release(finger, at, &m_view);
        tellOf(finger);
    }
    void tap(QPoint at, int finger = 0) {
        press(at, finger);
        release(at, finger);
    }
    /// In small steps, as a finger does, slow enough for each to count.
    void drag(QPoint from, QPoint to, int steps = 20) {
        press(from);
        for (int step = 1; step <= steps; ++step) {
            move(from + (to - from) * step / steps);
        }
        release(to);
    }

    static QPointingDevice* screen() {
        static QPointingDevice* const device = QTest::createTouchDevice();
        return device;
    }

private:
    /// With all that rest, as a touch screen does.
    void tellOf(int finger) {
        for (const int other : m_down) {
            if (other != finger) m_touches.stationary(other);
        }
        m_touches.commit();
    }

    QQuickView m_view;
    QTest::QTouchEventSequence m_touches = QTest::touchEvent(&m_view, screen(), false);
    QSet<int> m_down;
    QQuickItem* m_root = nullptr;
};
