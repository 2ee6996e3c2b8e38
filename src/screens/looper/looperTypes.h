#pragma once

#include "app/MainController.h"
#include "app/looper/SamplerController.h"
#include "screens/main/appTypes.h"

struct LooperForQml {
    Q_GADGET
    QML_FOREIGN(SamplerController)
    QML_NAMED_ELEMENT(Looper)
    QML_SINGLETON

public:
    static SamplerController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().looper);
    }
};

struct SamplerFilesForQml {
    Q_GADGET
    QML_FOREIGN(SamplerFiles)
    QML_ANONYMOUS
};

struct FileManagerForQml {
    Q_GADGET
    QML_FOREIGN(FileManagerController)
    QML_ANONYMOUS
};
