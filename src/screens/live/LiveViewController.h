#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "core/events/Observers.h"

/// What the stage has beside its buttons. The tuner ends when it is left, in whatever way.
class LiveViewController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool tuning MEMBER m_isTuning NOTIFY changed)

public:
    explicit LiveViewController(QObject* parent = nullptr);

    Q_INVOKABLE void liveButtonClicked(int index);

signals:
    void changed();

private:
    void followScreen();
    void log(const char* event) const;

    bool m_isShown = false;
    bool m_isTuning = false;
    std::vector<Registration> m_observers;
};
