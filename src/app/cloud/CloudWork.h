#pragma once

#include <QObject>
#include <memory>

/// The one request that the player waits for under an overlay, which he can cancel. Main thread.
class CloudWork : public QObject {
    Q_OBJECT
    /// Empty while there is none.
    Q_PROPERTY(QString title READ title NOTIFY changed)

public:
    const QString& title() const { return m_title; }

    /// Cancels the one before. The result is the context of the request's callback.
    QObject* begin(const QString& title);
    /// From that callback. A `note` is shown for a moment.
    void end(const QString& note = {});
    Q_INVOKABLE void cancel();

signals:
    void changed();
    void noted(const QString& text);

private:
    QString m_title;
    std::unique_ptr<QObject> m_context;
};
