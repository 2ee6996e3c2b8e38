/*
 * Gives QML the program's one RecorderController as the singleton Tracks, and makes RecorderFiles
 * known as a type that QML can't create.
 */
#pragma once

#include "app/MainController.h"
#include "app/tracks/RecorderController.h"
#include "screens/main/appTypes.h"

struct TracksForQml {
    Q_GADGET
    QML_FOREIGN(RecorderController)
    QML_NAMED_ELEMENT(Tracks)
    QML_SINGLETON

public:
    static RecorderController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().tracks);
    }
};

struct RecorderFilesForQml {
    Q_GADGET
    QML_FOREIGN(RecorderFiles)
    QML_ANONYMOUS
};
