#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QTimer>

#include "core/events/PlayerNews.h"

/// What tellPlayer() was given, one line at a time: each is shown for some seconds, of which those
/// in a minimised window don't count.
class News : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString line READ line NOTIFY changed)  // "" while there is none
    /// What a tap takes back, for the top bar alone: on the stage, a stray finger would bring
    /// another sound.
    Q_PROPERTY(QString offered READ offered NOTIFY changed)

public:
    explicit News(QObject* parent = nullptr);

    QString line() const { return QString::fromStdString(m_news.line()); }
    /// The player has read it.
    Q_INVOKABLE void dismiss() { m_news.next(); }
    QString offered() const { return QString::fromStdString(m_news.offered()); }
    Q_INVOKABLE void takeBack() { m_news.takeBack(); }

signals:
    void changed();

private:
    void show();

    PlayerNews& m_news = PlayerNews::sharedInstance();
    QTimer m_time;
    Registration m_observer;
};
