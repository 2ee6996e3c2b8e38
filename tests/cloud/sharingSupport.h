#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include "buildPaths.h"
#include "cloud/cloudSupport.h"
#include "core/SettingsFile.h"

/// A program that prints its address when it listens.
struct ServerProcess : QProcess {
    ServerProcess(const QString& program, const QStringList& arguments) {
        start(program, arguments);
        while (!canReadLine() && waitForReadyRead()) {
        }
        url = readLine().trimmed();
    }
    ~ServerProcess() override { stop(); }
    void stop() {
        kill();
        waitForFinished();
    }
    QString url;
};

struct OAuthlibProvider : ServerProcess {
    OAuthlibProvider()
        : ServerProcess("/usr/bin/python3", {VOXARI_SOURCE_DIR "/tests/cloud/oauth_provider.py"}) {}
};

struct BandService : QTemporaryDir, ServerProcess {
    explicit BandService(const QStringList& options = {})
        : ServerProcess(VOXARI_SOURCE_DIR "/tools/cloud-service/serve",
                        QStringList{"--data", path()} + options) {}
    /// Of the player who signed up first, or as that number.
    void changePassword(const QString& password, int user = 1) {
        const QString script =
            "import pathlib, sys; sys.path.insert(0, sys.argv[1]); import store\n"
            "kept = store.Store(pathlib.Path(sys.argv[2]))\n"
            "with kept.transaction(): kept.set_password(int(sys.argv[3]), sys.argv[4])";
        ASSERT_EQ(QProcess::execute("/usr/bin/python3",
                                    {"-B", "-c", script, VOXARI_SOURCE_DIR "/tools/cloud-service",
                                     path(), QString::number(user), password}),
                  0);
    }
};

/// What it prints. Events go on meanwhile: it may be calling this program.
inline QByteArray curl(const QStringList& arguments) {
    QProcess process;
    process.start("curl", QStringList{"--silent", "--globoff", "--noproxy", "*"} + arguments);
    EXPECT_TRUE(eventually([&] { return process.state() == QProcess::NotRunning; }));
    return process.readAllStandardOutput();
}

inline int curlStatus(const QStringList& arguments) {
    return curl(QStringList{"-o", "/dev/null", "-w", "%{http_code}"} + arguments).toInt();
}

/// Where a page sends the browser.
inline QString redirectOf(const QStringList& arguments) {
    return curl(QStringList{"-o", "/dev/null", "-w", "%header{location}"} + arguments);
}

/// Agrees on the page of OAuthlibProvider; without an account, says no.
inline QString agree(const QUrl& page, const QString& account) {
    const QByteArray answer =
        account.isEmpty() ? "" : "&account=" + QUrl::toPercentEncoding(account);
    return redirectOf({page.toEncoded() + answer});
}

inline void setText(const char* key, const QString& text) {
    AppPreference::setStringValue(text.toStdString(), key);
    AppPreference::announce(key);
}
