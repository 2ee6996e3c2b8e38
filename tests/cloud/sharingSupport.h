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
