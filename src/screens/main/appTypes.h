/*
 * Makes objects that C++ owns known to QML, without QML macros in their own classes. Each struct
 * names a foreign type and the name QML uses for it; for the singletons QML calls create() when
 * the name is first used, which fetches the one existing object and passes it through lentToQml.
 * So C++ and QML work on the same instance, and it must outlive the QML engine.
 */
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QQmlEngine>

#include "app/MainController.h"
#include "app/backup/DropboxManager.h"
#include "app/chain/SoundFlowController.h"
#include "app/help/BugReporter.h"
#include "app/packs/PackExchange.h"
#include "app/presets/PresetController.h"

// The objects of the application that QML knows by name. They know nothing of QML themselves.

/// Hands an object to QML without giving it away: the engine would delete a singleton otherwise.
template <class Object>
Object* lentToQml(Object& object) {
    QJSEngine::setObjectOwnership(&object, QJSEngine::CppOwnership);
    return &object;
}

struct SoundFlowForQml {
    Q_GADGET
    QML_FOREIGN(SoundFlowController)
    QML_NAMED_ELEMENT(SoundFlow)
    QML_SINGLETON

public:
    static SoundFlowController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(soundFlowController());
    }
};

struct PresetsForQml {
    Q_GADGET
    QML_FOREIGN(PresetController)
    QML_NAMED_ELEMENT(Presets)
    QML_SINGLETON

public:
    static PresetController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(presetController());
    }
};

// This object is the member current of the preset controller, so it lives exactly as long as that
// controller does.
struct CurrentPresetForQml {
    Q_GADGET
    QML_FOREIGN(CurrentPreset)
    QML_NAMED_ELEMENT(CurrentPreset)
    QML_SINGLETON

public:
    static CurrentPreset* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(presetController().current);
    }
};

// Without a name QML can't create or import it, but it can use the type where a property or method
// hands one over.
struct PresetPlacesForQml {
    Q_GADGET
    QML_FOREIGN(PresetPlaces)
    QML_ANONYMOUS
};

/// Makes JavaScript's arrays of slots arguments.
struct PresetSlotsForQml {
    Q_GADGET
    QML_FOREIGN(QList<PresetSlot>)
    QML_ANONYMOUS
    QML_SEQUENTIAL_CONTAINER(PresetSlot)
};

struct BugReportForQml {
    Q_GADGET
    QML_FOREIGN(BugReporter)
    QML_NAMED_ELEMENT(BugReport)
    QML_SINGLETON

public:
    // The reporter is reached through a pointer that isn't tested, so it must exist before QML
    // first uses BugReport. The same holds for backup below.
    static BugReporter* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().bugReporter);
    }
};

struct BackupForQml {
    Q_GADGET
    QML_FOREIGN(DropboxManager)
    QML_NAMED_ELEMENT(Backup)
    QML_SINGLETON

public:
    static DropboxManager* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().backup);
    }
};

struct PacksForQml {
    Q_GADGET
    QML_FOREIGN(PackExchange)
    QML_NAMED_ELEMENT(Packs)
    QML_SINGLETON

public:
    static PackExchange* create(QQmlEngine*, QJSEngine*) { return lentToQml(packExchange()); }
};
