#pragma once

#include <QObject>
#include <filesystem>

#include "app/BackgroundJob.h"

class QKAudioIO;

/// Packs the settings, the log and a description of the machine into an archive, and hands that to
/// the player's mail program once the player has agreed. No password or key goes into it.
class BugReporter : public QObject {
    Q_OBJECT

public:
    explicit BugReporter(const QKAudioIO& audioIO) : m_audioIO(audioIO) {}

    /// Builds the archive in the background; packed() or failed() follows.
    Q_INVOKABLE void createAttachFile();
    /// After packed(). The address is the setting "BugReport.Address".
    Q_INVOKABLE void showReportMail();
    static std::filesystem::path attachFileName();

    std::string mailTitle = "Voxari Bug Report";

signals:
    void collecting();
    /// `contents` says in plain words what the archive holds.
    void packed(const QString& contents);
    void failed(const QString& title, const QString& text);

private:
    const QKAudioIO& m_audioIO;
    BackgroundJob m_job;
};
