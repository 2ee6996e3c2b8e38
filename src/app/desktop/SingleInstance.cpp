#include "app/desktop/SingleInstance.h"

#include <sys/file.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QSysInfo>
#include <QThread>
#include <cerrno>

#include "core/files/folders.h"

namespace {

constexpr int kPatienceMs = 2000;
constexpr int kLongestStartMs = 60000;
constexpr int kLongestErrandMs = 20000;

// A request is a line for each argument, after what lets a window come forward on Wayland. The
// answer is one of these, a failure with its reason.
constexpr char kActivationToken[] = "XDG_ACTIVATION_TOKEN";
constexpr char kEndOfRequest = '\0';
constexpr char kDone[] = "+";
constexpr char kFailed[] = "-";

QString textOf(const Json::Value& program, const char* key) {
    return QString::fromStdString(stringIn(member(program, key)));
}

/// What the lock of the data folder says of its owner. The socket lies beside it: in "/tmp", any
/// user of the computer could listen. A screen may have two names, ":0" of X11 and "wayland-0";
/// ":0.0" is ":0".
Json::Value describeThisOne() {
    static const QRegularExpression kPartOfDisplay("\\.\\d+$");
    Json::Value self = jsonObject({{"socket", (libPath() / "voxari.socket").string()},
                                   {"boot", QSysInfo::bootUniqueId().toStdString()},
                                   {"computer", QSysInfo::machineHostName().toStdString()}});
    self["x11"] = qEnvironmentVariable("DISPLAY").remove(kPartOfDisplay).toStdString();
    self["wayland"] = qEnvironmentVariable("WAYLAND_DISPLAY").toStdString();
    return self;
}

}  // namespace

SingleInstance::SingleInstance() : m_self(describeThisOne()) {
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
}

bool SingleInstance::handOver(const QStringList& arguments) {
    const QDeadlineTimer limit(kLongestStartMs), patience(kPatienceMs);
    for (; !limit.hasExpired(); QThread::msleep(20)) {
        if (takeLock()) return false;
        if (isOnThisComputer() ? send(arguments) : patience.hasExpired()) break;
    }
    return true;
}

/// The kernel frees it however the program ends. Where nothing can be locked, it is enough that
/// the last owner doesn't answer.
bool SingleInstance::takeLock() {
    m_owner = m_self;
    m_lock.close();
    m_lock.setFileName(QString::fromStdString(libPath() / "voxari.lock"));
    const bool isOpen = m_lock.open(QIODevice::ReadWrite) || m_lock.open(QIODevice::ReadOnly);
    if (isOpen && flock(m_lock.handle(), LOCK_EX | LOCK_NB) != 0) {
        const bool isTaken = errno == EWOULDBLOCK;
        if (const auto owner = parseJson(m_lock.readAll().toStdString())) m_owner = *owner;
        if (isTaken) return false;
    }
    // Started with sudo once, the program has left a file that only root writes.
    if (!m_lock.isWritable() && QFile::remove(m_lock.fileName())) return false;
    QLocalSocket socket;
    socket.connectToServer(textOf(m_owner, "socket"));
    if (socket.waitForConnected(kPatienceMs)) return false;
    m_owner = m_self;
    if (m_lock.isWritable()) {
        m_lock.resize(0);
        m_lock.write(QByteArray::fromStdString(formatJson(m_self)));
        m_lock.flush();
        fsync(m_lock.handle());  // for other computers
    }
    return true;
}

bool SingleInstance::isOnThisComputer() const { return member(m_owner, "boot") == m_self["boot"]; }

Result<void> SingleInstance::findWindow() const {
    const auto isShared = [this](const char* screen) {
        return m_self[screen] != "" && member(m_owner, screen) == m_self[screen];
    };
    if (!isOnThisComputer()) {
        return Failure{"Voxari is open on the computer \"" + stringIn(member(m_owner, "computer")) +
                       "\", which has the same home folder. Close it there first."};
    }
    if (!m_isReached) {
        return Failure{
            "Voxari is still running, but doesn't answer. If you have just closed it, it may be "
            "finishing an export: start it again later. Otherwise log in anew."};
    }
    if (m_owner == m_self || isShared("x11") || isShared("wayland")) return {};
    return Failure{
        "Voxari is open already, on another screen of this computer. Close it there first."};
}

bool SingleInstance::send(const QStringList& arguments) {
    m_toOther.abort();
    m_toOther.connectToServer(textOf(m_owner, "socket"));
    m_isReached = m_toOther.waitForConnected(kPatienceMs);
    if (!m_isReached) return false;
    const QStringList lines = QStringList(qEnvironmentVariable(kActivationToken)) + arguments;
    m_toOther.write(lines.join('\n').toUtf8() + kEndOfRequest);
    m_toOther.waitForBytesWritten(kPatienceMs);
    return true;
}

Result<void> SingleInstance::awaitOutcome() {
    if (!m_isReached) return findWindow();
    QByteArray answer;
    while (m_toOther.waitForReadyRead(kLongestErrandMs)) answer += m_toOther.readAll();
    if (answer == kDone) return {};
    if (answer.startsWith(kFailed)) return Failure{answer.mid(1).toStdString()};
    return Failure{"The running program doesn't answer."};
}

void SingleInstance::listen(std::function<Result<void>(const QStringList&)> onArguments) {
    const QString name = textOf(m_self, "socket");
    QLocalServer::removeServer(name);  // of one that crashed: nobody answered there
    QObject::connect(&m_server, &QLocalServer::newConnection, [this, onArguments] {
        QLocalSocket* socket = m_server.nextPendingConnection();
        QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        QObject::connect(socket, &QLocalSocket::readyRead, socket, [socket, onArguments] {
            if (!socket->peek(socket->bytesAvailable()).endsWith(kEndOfRequest)) return;
            QStringList lines = QString::fromUtf8(socket->readAll().chopped(1)).split('\n');
            const QString token = lines.takeFirst();
            if (!token.isEmpty()) qputenv(kActivationToken, token.toUtf8());  // for the toolkit
            const Result<void> done = onArguments(lines);
            socket->write(done ? kDone : (kFailed + done.error()).c_str());
            socket->disconnectFromServer();
        });
    });
    m_server.listen(name);
}
