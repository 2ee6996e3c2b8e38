#pragma once

#include <QObject>
#include <memory>
#include <optional>

#include "app/BackgroundJob.h"
#include "cloud/backup/DriveLink.h"
#include "cloud/backup/backupArchive.h"

/// Backs up the banks, amps and pedals to the player's drive, and restores them. One task runs at a
/// time, from the tap through its questions to its outcome; another is refused meanwhile. The main
/// controller owns the only one, and QML reaches it as Backup.
///
/// An upload goes to a second name and is moved over the old backup. A restore is unpacked and
/// checked in the background, in a hidden folder; then the main thread swaps it in. What was there
/// is kept until the next restore.
class DropboxManager : public QObject {
    Q_OBJECT
    /// What the player waits for, such as "Backing up"; empty while he doesn't.
    Q_PROPERTY(QString work READ work NOTIFY workChanged)
    /// How far that has come, from 0 to 1; below 0 while it isn't known.
    Q_PROPERTY(double fraction READ fraction NOTIFY fractionChanged)

public:
    /// The keyring outlives this.
    explicit DropboxManager(Keyring& keyring);

    const DriveLink& driveLink() const { return m_link; }
    bool isBusy() const { return m_task != nullptr; }
    QString work() const { return m_work; }
    double fraction() const { return m_fraction; }

    Q_INVOKABLE void askToLink();
    /// The answer to accountAsked. A refusal leaves the question open.
    Q_INVOKABLE void link(const QString& address, const QString& user, const QString& password);
    void unlink();

    void backupPresetFileToDropbox();
    void restoreFromDropbox();
    /// Exchanges the banks, amps and pedals that the last restore, or this, has replaced with the
    /// present ones.
    void bringBackBanks();
    static bool hasReplacedBanks();
    /// The answer to confirmAsked.
    Q_INVOKABLE void proceed();
    /// Ends the task, whatever it waits for, without a word.
    Q_INVOKABLE void cancel();

signals:
    void workChanged();
    void fractionChanged();
    /// With `isLinked`, only the password is missing.
    void accountAsked(const QString& address, const QString& user, bool isLinked);
    void accountAccepted();
    void accountRefused(const QString& reason);
    void confirmAsked(const QString& title, const QString& text, const QString& action);
    void succeeded(const QString& title);
    void failed(const QString& title, const QString& reason);
    /// The drive no longer takes the password, and was unlinked.
    void linkLost();

private:
    enum class Goal { Link, Unlink, Backup, Restore, BringBack };
    /// The context of all that a task waits for: they end with it.
    struct Task : QObject {
        Goal goal = Goal::Link;
        std::optional<WebDavDrive> drive;
        bool isAsking = false;  // for confirmAsked
        bool isUploading = false;
    };
    using Step = void (DropboxManager::*)();

    bool begin(Goal goal);
    void ask(const QString& title, const QString& text, const QString& action);
    void openDrive();
    void confirm(const DriveReply& found);
    void pack();
    void upload();
    void download();
    void unpack();
    void replace();

    void inBackground(std::function<Result<void>(const GoesOn&)> work, Step next);
    WebDavDrive::Done orFail(std::function<void()> next);
    /// For the first or the second half of the bar.
    std::function<void(double)> progressFrom(double start);
    void show(const QString& work);
    static std::filesystem::path arrivingFile();
    void discardRestore();
    void succeed(const QString& title);
    void fail(const DriveReply& why);
    void fail(const std::string& reason);
    void autorizedFailed();
    void end();

    DriveLink m_link;
    const UnpackedBackup m_unpacked;
    BackgroundJob m_job;
    std::unique_ptr<Task> m_task;
    QString m_work;
    double m_fraction = -1.0;
    QString m_lastAddress, m_lastUser;  // of a link that is gone, for the form
};
