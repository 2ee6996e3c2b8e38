/*
 * Runs rclone or Apache as a child process and serves a temporary folder over WebDAV for as long
 * as the object lives. The constructor makes the folder, picks a free port, starts the server and
 * waits until the port takes connections, in up to three tries. The same files can then be reached
 * through address() over the network and through files() on the disk.
 */
#pragma once

#include <QCryptographicHash>
#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>
#include <filesystem>
#include <fstream>

/// A real WebDAV server on this machine, with one user and a folder whose name needs encoding.
class WebDavServer {
public:
    enum Kind { Rclone, Apache };
    static constexpr char kUser[] = "ada";
    static constexpr char kPassword[] = "pä ss:word";

    explicit WebDavServer(Kind kind) : m_home(m_folder.path().toStdString()) {
        std::filesystem::create_directories(files());
        // Apache gives up being root.
        for (const auto& folder : {m_home, files()}) {
            std::filesystem::permissions(folder, std::filesystem::perms::all);
        }
        // Another program may take the free port first.
        for (int tries = 0; tries < 3 && m_process.state() != QProcess::Running; ++tries) {
            QTcpServer probe;
            probe.listen(QHostAddress::LocalHost);
            // The system chose the port. It has to be read before close(), after which
            // serverPort() gives 0; closing frees it for the server.
            port = probe.serverPort();
            probe.close();
            kind == Rclone ? startRclone() : startApache();
            (void)QTest::qWaitFor([this] { return answers() || !m_process.state(); }, 30'000);
        }
    }
    ~WebDavServer() { stop(); }

    // Waits for the process to end after the kill, so that its port is closed on return.
    void stop() {
        m_process.kill();
        m_process.waitForFinished();
    }
    static QString addressAt(int port) { return QString("http://127.0.0.1:%1/Für mich").arg(port); }
    QString address() const { return addressAt(port); }
    /// Where the address leads on the disk.
    std::filesystem::path files() const { return m_home / "dav/Für mich"; }
    std::filesystem::path backup() const { return files() / "Voxari/tmp_presetBackup.zip"; }

    quint16 port = 0;

private:
    QString listening() const { return "127.0.0.1:" + QString::number(port); }

    bool answers() const {
        QTcpSocket socket;
        socket.connectToHost(QHostAddress::LocalHost, port);
        return socket.waitForConnected(100);
    }

    void startRclone() {
        // Without a cache of folders, a file written straight to files() shows up in the next
        // request.
        m_process.start(
            "rclone", {"serve", "webdav", m_folder.filePath("dav"), "--addr", listening(), "--user",
                       kUser, "--pass", kPassword, "--dir-cache-time", "0s", "--config", ""});
    }

    void startApache() {
        // Apache's {SHA} entries hold the raw digest in base64, not its hex digits.
        const QByteArray hash =
            QCryptographicHash::hash(QByteArray(kPassword), QCryptographicHash::Sha1);
        std::ofstream(m_home / "users") << kUser << ":{SHA}" << hash.toBase64().data() << '\n';
        std::ofstream config(m_home / "apache.conf");
        for (const char* module : {"mpm_event", "authn_core", "authn_file", "authz_core",
                                   "authz_user", "auth_basic", "dav", "dav_fs"}) {
            config << "LoadModule " << module << "_module /usr/lib/apache2/modules/mod_" << module
                   << ".so\n";
        }
        config << "ServerName localhost\nListen " << listening().toStdString() << R"(
            User nobody
            Group nogroup
            PidFile pid
            ErrorLog errors
            DavLockDB locks
            DocumentRoot dav
            <Location />
                Dav On
                AuthType Basic
                AuthName drive
                AuthUserFile users
                Require valid-user
            </Location>
        )";
        // Writes out what is still buffered: Apache reads the file as soon as it starts.
        config.close();
        // -X keeps Apache in one process in the foreground, so that kill() hits the server itself.
        // -d is where the relative paths of the configuration begin.
        m_process.start("/usr/sbin/apache2", {"-X", "-d", m_folder.path(), "-f", "apache.conf"});
    }

    // Stands before the others: m_home is taken from its path, and the folder is removed only
    // after m_process is gone.
    QTemporaryDir m_folder;
    const std::filesystem::path m_home;
    QProcess m_process;
};
