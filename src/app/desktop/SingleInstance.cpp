#include "app/desktop/SingleInstance.h"

#include <sys/file.h>

#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QLocalSocket>
#include <QThread>
#include <cerrno>

#include "core/folders.h"

namespace {

constexpr int kPatienceMs = 2000;
constexpr int kLongestStartMs = 60000;

/// Other settings or another display make another program of it.
QString sessionName() {
    QCryptographicHash hash(QCryptographicHash::Md5);
    hash.addData(QByteArray::fromStdString(configPath().string()));
    for (const char* variable : {"DISPLAY", "WAYLAND_DISPLAY"}) {
        hash.addData(qgetenv(variable) + '\n');
    }
    return "voxari-" + hash.result().toHex();
}

}  // namespace

SingleInstance::SingleInstance() : m_name(sessionName()) {
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
}

bool SingleInstance::handOver(const QStringList& arguments) {
    for (const QDeadlineTimer limit(kLongestStartMs); !limit.hasExpired(); QThread::msleep(20)) {
        if (takeLock()) return false;
        if (send(arguments)) break;
    }
    return true;
}

/// The kernel frees it however the program ends. Where nothing can be locked, it is enough that
/// nobody answers.
bool SingleInstance::takeLock() {
    m_lock.close();
    m_lock.setFileName(QString::fromStdString(configPath() / (m_name.toStdString() + ".lock")));
    if (m_lock.open(QIODevice::Append)) {
        if (flock(m_lock.handle(), LOCK_EX | LOCK_NB) == 0) return true;
        if (errno == EWOULDBLOCK) return false;
    }
    QLocalSocket socket;
    socket.connectToServer(m_name, QIODevice::WriteOnly);
    return !socket.waitForConnected(kPatienceMs);
}

bool SingleInstance::send(const QStringList& arguments) const {
    QLocalSocket socket;
    socket.connectToServer(m_name, QIODevice::WriteOnly);
    if (!socket.waitForConnected(kPatienceMs)) return false;
    socket.write(arguments.join('\n').toUtf8() + '\n');
    socket.waitForBytesWritten(kPatienceMs);
    socket.disconnectFromServer();
    return true;
}

void SingleInstance::listen(std::function<void(const QStringList&)> onArguments) {
    QLocalServer::removeServer(m_name);  // of one that crashed: nobody answered there
    QObject::connect(&m_server, &QLocalServer::newConnection, [this, onArguments] {
        QLocalSocket* socket = m_server.nextPendingConnection();
        QObject::connect(socket, &QLocalSocket::disconnected, socket, [socket, onArguments] {
            socket->deleteLater();
            onArguments(QString::fromUtf8(socket->readAll()).split('\n', Qt::SkipEmptyParts));
        });
    });
    m_server.listen(m_name);
}
