/*
 * Runs xdg-mime to look up the default program for a scheme, and takes printed text that isn't
 * blank as a yes. The answer is drawn when the process is no longer running, whether it ended by
 * itself or was killed after five seconds.
 */
#include "app/desktop/schemes.h"

#include <QCoreApplication>
#include <QPointer>
#include <QProcess>
#include <QTimer>

void askCanOpenScheme(const QString& scheme, QObject* context, std::function<void(bool)> answer) {
    using namespace std::chrono_literals;
    auto* process = new QProcess(QCoreApplication::instance());
    const auto conclude = [process, answer = std::move(answer)] {
        answer(process->isReadable() && !process->readAllStandardOutput().trimmed().isEmpty());
    };
    // Queued: a program that can't be started is reported from inside start().
    QObject::connect(
        process, &QProcess::stateChanged, context,
        [process = QPointer(process), conclude](QProcess::ProcessState state) {
            // Starting and Running are reported here too, and are passed over.
            if (state != QProcess::NotRunning || !process) return;
            conclude();
            process->deleteLater();
        },
        Qt::QueuedConnection);
    QTimer::singleShot(5s, process, &QProcess::kill);
    QObject::connect(QCoreApplication::instance(), &QCoreApplication::aboutToQuit, process,
                     [process] {
                         // The application object owns the process, and would otherwise destroy it
                         // while it still runs.
                         process->kill();
                         process->waitForFinished();
                     });
    process->start("xdg-mime", {"query", "default", "x-scheme-handler/" + scheme});
}
