#pragma once

#include <QString>
#include <QUrl>
#include <functional>
#include <span>
#include <vector>

#include "app/desktop/schemes.h"

struct Packer;

/// What the desktop knows of the program behind a URL scheme. A program tells what it accepts by
/// further schemes, such as "dedevezi.olvexamp". Answers come later, while `context` lives.
struct AppScheme {
    using Answer = std::function<void(bool)>;

    QString scheme;

    /// The setting "Olvex.AmpDesignScheme".
    static AppScheme ampDesign();

    void appExists(QObject* context, Answer answer) const {
        askCanOpenScheme(scheme, context, std::move(answer));
    }
    void supportsApp(const QString& name, QObject* context, Answer answer) const {
        askCanOpenScheme(scheme + '.' + name, context, std::move(answer));
    }
    void supportOlvexAmp(QObject* context, Answer answer) const {
        supportsApp("olvexamp", context, std::move(answer));
    }
    void supportOlvexDistortion(QObject* context, Answer answer) const {
        supportsApp("olvexdistortion", context, std::move(answer));
    }

    /// Where the program can be had: the setting "StorePage.SCHEME". Empty unless it is a web page.
    QUrl storePage() const;
    /// Starts the program with "SCHEME://" and what follows that. False if the desktop can't.
    bool open(const QString& rest = {}) const;
};

/// A program in a menu of those that a pack can go to. One that doesn't accept it leads to its
/// store page.
struct ExportTarget {
    AppScheme program;
    int tag;
    bool accepts = false;
};

/// The three programs of Voxari's family.
void askExportTargets(const Packer& packer, QObject* context,
                      std::function<void(std::vector<ExportTarget>)> answer);
