/*
 * Makes the song classes known to QML: SongPlayer is a singleton taken from the main controller,
 * while the loader and the knob are registered without a name to create them by.
 */
#pragma once

#include "app/MainController.h"
#include "app/song/VrillController.h"
#include "screens/main/appTypes.h"

struct SongPlayerForQml {
    Q_GADGET
    QML_FOREIGN(VrillController)
    QML_NAMED_ELEMENT(SongPlayer)
    QML_SINGLETON

public:
    static VrillController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().song);
    }
};

struct SongLoaderForQml {
    Q_GADGET
    QML_FOREIGN(SongLoader)
    QML_ANONYMOUS
};

struct SongKnobForQml {
    Q_GADGET
    QML_FOREIGN(SongKnob)
    QML_ANONYMOUS
};
