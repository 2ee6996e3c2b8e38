/*
 * Finds a place for an attachment and opens a mail with xdg-email. composeMail() first asks
 * whether anything handles "mailto", and only then starts the process. Its end, a failed start and
 * a timer of three seconds then compete to report the outcome through tell, which lets the first
 * one through.
 */
#include "app/desktop/mail.h"

#include <QPointer>
#include <QProcess>
#include <QTimer>
#include <memory>

#include "app/desktop/schemes.h"
#include "core/files/folders.h"

namespace {

QStringList argumentsOf(const Mail& mail) {
    QStringList arguments = {"--utf8", "--subject", QString::fromStdString(mail.subject)};
    if (!mail.body.empty()) arguments << "--body" << QString::fromStdString(mail.body);
    arguments << "--attach" << QString::fromStdString(mail.attachment);
    // An address that begins with a dash would be read as an option, so it is left out like an
    // empty one.
    if (!mail.to.empty() && !mail.to.starts_with('-')) arguments << QString::fromStdString(mail.to);
    return arguments;
}

/// xdg-email may stay for as long as the mail is open: one that still runs after a while has
/// worked.
void startMailProgram(const Mail& mail, QObject* context, std::function<void(Result<void>)> done) {
    using namespace std::chrono_literals;
    // Without a parent, so that the end of this program doesn't take an unsent mail with it.
    auto* process = new QProcess;
    // Each connection has its own copy of tell, so they share one pointer: the first call empties
    // it, and later ones return. It is also null once the context is destroyed, and then done
    // isn't called.
    const auto tell = [waiting = std::make_shared<QPointer<QObject>>(context),
                       done = std::move(done)](bool opened) {
        if (!std::exchange(*waiting, nullptr)) return;
        done(opened ? Result<void>() : Failure{"The mail program could not be opened."});
    };
    QObject::connect(process, &QProcess::finished,
                     [process, tell](int status, QProcess::ExitStatus how) {
                         process->deleteLater();
                         tell(status == 0 && how == QProcess::NormalExit);
                     });
    QObject::connect(process, &QProcess::errorOccurred,
                     [process, tell](QProcess::ProcessError error) {
                         // After a crash, finished() comes too and deals with it. After a failed
                         // start it doesn't, so the process is deleted here.
                         if (error != QProcess::FailedToStart) return;
                         process->deleteLater();
                         tell(false);
                     });
    // The process is the timer's context, so deleting it cancels the timer.
    QTimer::singleShot(3s, process, [tell] { tell(true); });
    process->setStandardOutputFile(QProcess::nullDevice());
    process->setStandardErrorFile(QProcess::nullDevice());
    process->start("xdg-email", argumentsOf(mail));
}

}  // namespace

std::filesystem::path newAttachment(const std::string& name) {
    using namespace std::chrono_literals;
    const std::filesystem::path folder = tmpPath() / "mail";
    std::error_code error;  // whoever writes there will find out
    create_directories(folder, error);
    for (std::filesystem::directory_iterator entry(folder, error), end; entry != end;
         entry.increment(error)) {
        const auto age =
            std::filesystem::file_time_type::clock::now() - entry->last_write_time(error);
        // Where the time can't be read, error is set and the entry stays.
        if (!error && age > 24h) remove_all(entry->path(), error);
    }
    std::string own = folder / "XXXXXX";
    // Replaces the six X's in place, so own then names a new folder, and two attachments of the
    // same name don't meet.
    mkdtemp(own.data());
    return std::filesystem::path(own) / name;
}

void composeMail(const Mail& mail, QObject* context, std::function<void(Result<void>)> done) {
    askCanOpenScheme("mailto", context, [mail, context, done = std::move(done)](bool can) {
        if (!can)
            return done(Failure{"To send mail, set up a mail program on this computer first."});
        startMailProgram(mail, context, done);
    });
}
