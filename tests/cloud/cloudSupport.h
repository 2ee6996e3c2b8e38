/*
 * Lets tests run a Cloud against a keyring in memory and an HTTP server on the same machine. A
 * Player is a Cloud over a MemoryKeyring, setHost points the program at a server, and an Answer
 * passed as the callback collects the result. With ScriptedServer, replies are queued before the
 * requests that take them. Keyring answers and socket traffic need a running event loop, which
 * eventually turns while it waits.
 */
#pragma once

#include <gtest/gtest.h>

#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>
#include <QTimer>

#include "cloud/Cloud.h"
#include "core/AppPreference.h"
#include "engine/chain/FxDescriptorManager.h"
#include "support/TempHome.h"

// Gives up after 20 seconds and then returns false, so a caller that depends on the condition must
// check the result.
template <class Condition>
bool eventually(Condition condition) {
    return QTest::qWaitFor(condition, 20'000);
}

// The value is stored first, so that whoever reads the preference on the announcement finds the
// new host.
inline void setHost(const QString& host) {
    AppPreference::setStringValue(host.toStdString(), kCloudServiceHost);
    AppPreference::announce(kCloudServiceHost);
}

/// Secrets by address and key; without them, a desktop that has no keyring.
struct MemoryKeyring : Keyring {
    explicit MemoryKeyring(QMap<QString, QString>* secrets = nullptr) : items(secrets) {}
    void read(const Item& item, QObject* context, std::function<void(QString)> done) override {
        // An unknown item and a missing map both give an empty string.
        const QString secret = items ? items->value(item.address + item.key) : "";
        // Answers from a later turn of the event loop, never within read, and not at all if the
        // context is gone by then.
        QTimer::singleShot(0, context, [=] { done(secret); });
    }
    void write(const Item& item, const QString& secret, QObject* context,
               std::function<void(bool)> done) override {
        if (items) items->insert(item.address + item.key, secret);
        QTimer::singleShot(0, context, [done, kept = items != nullptr] { done(kept); });
    }
    void remove(const Item& item, QObject*, std::function<void(bool)>) override {
        if (items) items->remove(item.address + item.key);
    }

    // Belongs to the test and must outlive the keyring. Two Players given the same map find each
    // other's secrets.
    QMap<QString, QString>* items;
};

/// All that the program has.
inline FxDescriptorManager& knownEffects() {
    static FxDescriptorManager known;
    if (!known.FindDescriptor("Plexi")) known.RegisterEffects();
    return known;
}

struct Player : Cloud {
    explicit Player(QMap<QString, QString>* secrets = nullptr)
        : Cloud(knownEffects(), std::make_unique<MemoryKeyring>(secrets)) {
        QObject::connect(&account, &HarvoRegistrationManager::alert,
                         [this](const QString&, const QString& text) { alerts << text; });
    }
    QStringList alerts;
};

/// Waits for the answer to one operation.
struct Answer : QObject {
    // Back to -1, so that one Answer can serve several operations in turn. The next must wait for
    // the one before, since both write to the same fields.
    operator CloudCallback() {
        m_status = -1;
        return {this, [this](int status, const QJsonValue& value) {
                    m_status = status;
                    result = value;
                }};
    }
    // Returns -1 if no answer came in time. Call it before reading result, which keeps its old
    // value until then.
    int status() {
        eventually([this] { return m_status >= 0; });
        return m_status;
    }
    QJsonValue result;

private:
    int m_status = -1;
};

/// Keeps the bytes of each request and sends the next of its replies; without one it stays silent.
/// Names of headers are kept in small letters, as some releases of Qt write them.
struct ScriptedServer : QTcpServer {
    ScriptedServer() {
        // No port is named, so the system picks a free one, and url() has to ask for it.
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* const peer = nextPendingConnection();
            connect(peer, &QTcpSocket::readyRead, this, [this, peer] { serve(*peer); });
        });
    }
    QString url() const { return "http://127.0.0.1:" + QString::number(serverPort()); }
    // Extra headers are joined in as they are, so each must end with its own line break.
    void reply(int status, const QByteArray& body, const QByteArray& headers = {}) {
        replies << "HTTP/1.1 " + QByteArray::number(status) + " X\r\nConnection: close\r\n" +
                       headers + "Content-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" +
                       body;
    }
    void serve(QTcpSocket& peer) {
        // Only looks at the bytes: a request may come in pieces, and each readyRead starts again
        // from its beginning.
        QByteArray got = peer.peek(1 << 20);
        const qsizetype head = got.indexOf("\r\n\r\n");
        // Starts at the first line break, so the request line keeps its case, and stops at the
        // blank line, so the body does too. Lengths don't change, which keeps head valid.
        for (qsizetype at = got.indexOf('\n'); at < head; at = got.indexOf('\n', at + 1)) {
            const qsizetype length = got.indexOf(':', at) - at;
            got.replace(at, length, got.sliced(at, length).toLower());
        }
        const qsizetype sized = got.indexOf("content-length: ");
        const int length = sized < 0 ? 0 : std::atoi(got.constData() + sized + 16);
        // With head at 100 and a length of 20, the request is whole at 124 bytes.
        if (head < 0 || got.size() < head + 4 + length) return;
        peer.readAll();
        requests << got;
        if (replies.isEmpty()) return;
        peer.write(replies.takeFirst());
        // Closes only after the reply has been written out.
        peer.disconnectFromHost();
    }

    QByteArrayList requests, replies;
};
