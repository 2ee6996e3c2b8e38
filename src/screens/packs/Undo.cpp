#include "screens/packs/Undo.h"

Undo& Undo::sharedInstance() {
    static Undo undo;
    return undo;
}

Undo* Undo::create(QQmlEngine*, QJSEngine*) {
    QJSEngine::setObjectOwnership(&sharedInstance(), QJSEngine::CppOwnership);
    return &sharedInstance();
}
