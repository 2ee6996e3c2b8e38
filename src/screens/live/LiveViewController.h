#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "core/events/Observers.h"

/// What the stage has beside its buttons. The tuner ends when it is left, in whatever way.
class LiveViewController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool muted READ isMuted WRITE setMuted NOTIFY changed)
    Q_PROPERTY(bool tuning MEMBER m_isTuning NOTIFY changed)
    /// "Page 3" after a page was turned, until the next press or preset; else "".
    Q_PROPERTY(QString pageText MEMBER m_pageText NOTIFY changed)

public:
    explicit LiveViewController(QObject* parent = nullptr);

    bool isMuted() const;
    void setMuted(bool muted);
    Q_INVOKABLE void liveButtonClicked(int index);

signals:
    void changed();

private:
    void followScreen();
    void showPage(const QString& text);
    void log(const char* event) const;

    bool m_isShown = false;
    bool m_isTuning = false;
    QString m_pageText;
    std::vector<Registration> m_observers;
};
