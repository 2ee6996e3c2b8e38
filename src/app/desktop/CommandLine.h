#pragma once

#include <QStringList>

#include "core/Result.h"

/// What the program was started for.
struct CommandLine {
    static constexpr char kUsage[] =
        "Usage: voxari [FILE or ADDRESS]...   plays songs, imports amps and pedals\n"
        "       voxari --save-state FILE      writes chain, volume and tempo of the running "
        "program\n"
        "       voxari --load-state FILE      brings them back, and starts the program if need "
        "be\n";

    /// `words` are those after the program's name. Files become absolute: a second start has a
    /// working folder of its own.
    static Result<CommandLine> parse(const QStringList& words);
    /// The same request, to hand to the running program.
    QStringList words() const;
    bool isAboutState() const { return !saveState.isEmpty() || !loadState.isEmpty(); }

    QStringList urls;
    QString saveState;
    QString loadState;
    bool wantsHelp = false;
};
