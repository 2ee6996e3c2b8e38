/*
 * Turns the words after the program's name into a request, and a request back into words. parse()
 * gives up at the first word that it can't use, so a caller gets a whole request or a reason.
 * words() leaves out wantsHelp.
 */
#include "app/desktop/CommandLine.h"

#include <QDir>
#include <QUrl>

Result<CommandLine> CommandLine::parse(const QStringList& words) {
    CommandLine line;
    for (auto word = words.begin(); word != words.end(); ++word) {
        QString* file = *word == "--save-state"   ? &line.saveState
                        : *word == "--load-state" ? &line.loadState
                                                  : nullptr;
        if (file) {
            // The next word is taken whatever it looks like: "--save-state --help" names a file
            // "--help".
            if (++word == words.end() || word->isEmpty()) return Failure{"A file is missing."};
            *file = QDir::current().absoluteFilePath(*word);
        } else if (*word == "--help" || *word == "-h") {
            line.wantsHelp = true;
        } else if (word->startsWith('-')) {
            return Failure{"There is no option " + word->toStdString() + "."};
        } else {
            line.urls +=
                QUrl::fromUserInput(*word, QDir::currentPath(), QUrl::AssumeLocalFile).toString();
        }
    }
    return line;
}

QStringList CommandLine::words() const {
    QStringList all = urls;
    if (!saveState.isEmpty()) all << "--save-state" << saveState;
    if (!loadState.isEmpty()) all << "--load-state" << loadState;
    return all;
}
