#include "app/desktop/SingleInstance.h"

#include <sys/file.h>

#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QLocalSocket>
#include <QThread>
#include <cerrno>

#include "core/files/folders.h"

namespace {

constexpr int kPatienceMs = 2000;
constexpr int kLongestStartMs = 60000;
constexpr int kLongestErrandMs = 20000;

// A request is a line for each argument. The answer is one of these, a failure with its reason.
constexpr char kEndOfRequest = '\0';
constexpr char kDone[] = "+";
constexpr char kFailed[] = "-";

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

bool SingleInstance::send(const QStringList& arguments) {
    m_toOther.abort();
    m_toOther.connectToServer(m_name);
    if (!m_toOther.waitForConnected(kPatienceMs)) return false;
    m_toOther.write(arguments.join('\n').toUtf8() + kEndOfRequest);
    m_toOther.waitForBytesWritten(kPatienceMs);
    return true;
}

Result<void> SingleInstance::awaitOutcome() {
    QByteArray answer;
    while (m_toOther.waitForReadyRead(kLongestErrandMs)) answer += m_toOther.readAll();
    if (answer == kDone) return {};
    if (answer.startsWith(kFailed)) return Failure{answer.mid(1).toStdString()};
    return Failure{"The running program doesn't answer."};
}

void SingleInstance::listen(std::function<Result<void>(const QStringList&)> onArguments) {
    QLocalServer::removeServer(m_name);  // of one that crashed: nobody answered there
    QObject::connect(&m_server, &QLocalServer::newConnection, [this, onArguments] {
        QLocalSocket* socket = m_server.nextPendingConnection();
        QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        QObject::connect(socket, &QLocalSocket::readyRead, socket, [socket, onArguments] {
            if (!socket->peek(socket->bytesAvailable()).endsWith(kEndOfRequest)) return;
            const QString request = QString::fromUtf8(socket->readAll().chopped(1));
            const Result<void> done = onArguments(request.split('\n', Qt::SkipEmptyParts));
            socket->write(done ? kDone : (kFailed + done.error()).c_str());
            socket->disconnectFromServer();
        });
    });
    m_server.listen(m_name);
}
