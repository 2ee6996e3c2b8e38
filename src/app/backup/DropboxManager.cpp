// Linking, and how a task begins and ends. Its steps are in DropboxManagerSteps.cpp.

#include "app/backup/DropboxManager.h"

#include <QPointer>

#include "core/files/folders.h"

DropboxManager::DropboxManager(Keyring& keyring) : m_link(keyring), m_unpacked(docPath()) {
    std::error_code ignored;
    const bool wasCutShort = m_unpacked.exists() || exists(arrivingFile(), ignored);
    if (wasCutShort) discardRestore();
}

void DropboxManager::askToLink() {
    if (begin(Goal::Link)) emit accountAsked(m_lastAddress, m_lastUser, false);
}

void DropboxManager::link(const QString& address, const QString& user, const QString& password) {
    if (!m_task || m_task->drive) return;
    m_link.link(address, user, password, m_task.get(), [this](const DriveReply& reply) {
        if (reply.kind != DriveReply::Done) return emit accountRefused(reply.reason);
        emit accountAccepted();
        if (!m_task) return;
        m_task->goal == Goal::Link ? succeed("Linked") : openDrive();
    });
}

void DropboxManager::unlink() {
    if (!begin(Goal::Unlink)) return;
    ask("Unlink the drive?", "The backup stays on it. To link it again, you need the password.",
        "Unlink");
}

void DropboxManager::backupPresetFileToDropbox() {
    if (m_link.isLinked() && begin(Goal::Backup)) openDrive();
}

void DropboxManager::restoreFromDropbox() {
    if (m_link.isLinked() && begin(Goal::Restore)) openDrive();
}

bool DropboxManager::begin(Goal goal) {
    if (isBusy()) return false;
    m_task = std::make_unique<Task>();
    m_task->goal = goal;
    return true;
}

void DropboxManager::cancel() {
    if (!m_task) return;
    const std::optional<WebDavDrive> written = m_task->isUploading ? m_task->drive : std::nullopt;
    end();
    if (written) written->removePartialUpload();
}

void DropboxManager::succeed(const QString& title) {
    end();
    emit succeeded(title);
}

void DropboxManager::fail(const DriveReply& why) {
    const Goal goal = m_task->goal;
    end();
    if (why.kind == DriveReply::Refused) return autorizedFailed();
    emit failed(goal == Goal::Backup      ? "Backup Failed"
                : goal == Goal::BringBack ? "Not Brought Back"
                                          : "Restore Failed",
                why.reason);
}

void DropboxManager::fail(const std::string& reason) {
    fail({DriveReply::Failed, QString::fromStdString(reason)});
}

void DropboxManager::autorizedFailed() {
    m_lastAddress = m_link.address();
    m_lastUser = m_link.user();
    m_link.unlink();
    emit linkLost();
}

void DropboxManager::end() {
    const bool replacesBanks = m_task->goal == Goal::Restore || m_task->goal == Goal::BringBack;
    m_task.reset();
    m_job.cancel();
    m_job.progressed = {};
    if (replacesBanks) discardRestore();
    show({});
}

/// What was unpacked goes as a work of the job: that holds up no screen, and comes after an
/// unpacking that is still winding down. The next download may begin before.
void DropboxManager::discardRestore() {
    std::error_code ignored;
    std::filesystem::remove(arrivingFile(), ignored);
    m_job.start([unpacked = m_unpacked](const auto&) { return unpacked.discard(); },
                [](const auto&) {});
}

void DropboxManager::show(const QString& work) {
    m_fraction = -1.0;
    emit fractionChanged();
    if (std::exchange(m_work, work) != work) emit workChanged();
}

std::function<void(double)> DropboxManager::progressFrom(double start) {
    return [this, start](double part) {
        m_fraction = start + part / 2.0;
        emit fractionChanged();
    };
}

WebDavDrive::Done DropboxManager::orFail(std::function<void()> next) {
    return [this, next = std::move(next)](const DriveReply& reply) {
        reply.kind == DriveReply::Done ? next() : fail(reply);
    };
}

void DropboxManager::inBackground(std::function<Result<void>(const GoesOn&)> work, Step next) {
    m_job.start(
        [work = std::move(work)](const BackgroundJob::Control& control) {
            return work([&control](float fraction) {
                control.report(fraction);
                return !control.stop.stop_requested();
            });
        },
        [this, next, task = QPointer<QObject>(m_task.get())](const Result<void>& done) {
            if (task) done ? (this->*next)() : fail(done.error());
        });
}
