#include "app/desktop/SingleInstance.h"

#include <QCryptographicHash>
#include <QLocalSocket>

#include "core/folders.h"

namespace {

constexpr int kPatienceMs = 2000;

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

bool SingleInstance::handOver(const QStringList& arguments) const {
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
