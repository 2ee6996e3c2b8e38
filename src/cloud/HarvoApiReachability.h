#pragma once

#include <QObject>
#include <QTimer>
#include <memory>

/// Whether a TCP connection to the service succeeds. It counts as reachable until one has failed.
/// Every change is also posted as "HarvoApiReachabilityChangedNotification". Main thread.
class HarvoApiReachability : public QObject {
    Q_OBJECT

public:
    explicit HarvoApiReachability(int retryMs = 5000);

    bool isHarvoApiReachable() const { return m_reachable; }
    /// While a screen watches, an unreachable service is tried again and again.
    void setWatched(bool watched);
    void check();

signals:
    void changed();

private:
    void found(bool reachable);

    bool m_reachable = true;
    bool m_watched = false;
    QTimer m_retry;
    std::unique_ptr<QObject> m_attempt;
};
