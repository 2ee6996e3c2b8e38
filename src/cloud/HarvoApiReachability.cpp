/*
 * Tells whether the service's host takes a TCP connection. check() opens a socket under a fresh
 * attempt object, and the first of connected, error or timeout reaches found(), which ends the
 * attempt, starts the retry timer if needed and announces a change.
 */
#include "cloud/HarvoApiReachability.h"

#include <QTcpSocket>

#include "cloud/HarvoApiImpl.h"
#include "core/events/notifications.h"

namespace {
constexpr int kMostConnectMs = 5000;
}

HarvoApiReachability::HarvoApiReachability(int retryMs) {
    m_retry.setSingleShot(true);
    m_retry.setInterval(retryMs);
    connect(&m_retry, &QTimer::timeout, this, &HarvoApiReachability::check);
}

void HarvoApiReachability::setWatched(bool watched) {
    m_watched = watched;
    m_retry.stop();
    if (watched) check();
}

void HarvoApiReachability::check() {
    // Replacing the attempt deletes the earlier one with its socket and connections, so a late
    // answer from that can't reach found().
    m_attempt = std::make_unique<QObject>();
    const auto url = HarvoApiImpl::address();
    if (!url) return;
    auto* const socket = new QTcpSocket(m_attempt.get());
    connect(socket, &QTcpSocket::connected, m_attempt.get(), [this] { found(true); });
    connect(socket, &QTcpSocket::errorOccurred, m_attempt.get(), [this] { found(false); });
    QTimer::singleShot(kMostConnectMs, m_attempt.get(), [this] { found(false); });
    socket->connectToHost(url->host(), quint16(portOf(*url)));
}

void HarvoApiReachability::found(bool reachable) {
    // The socket is still calling: it goes later, and says no more.
    QObject* const attempt = m_attempt.release();
    if (!attempt) return;
    for (QObject* socket : attempt->children()) socket->disconnect(attempt);
    attempt->setParent(this);
    attempt->deleteLater();
    if (!reachable && m_watched) m_retry.start();
    // Five failures in a row emit changed() once.
    if (std::exchange(m_reachable, reachable) == reachable) return;
    emit changed();
    postNotification({"HarvoApiReachabilityChangedNotification", "", {}});
}
