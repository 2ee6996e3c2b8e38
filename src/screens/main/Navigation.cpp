#include "screens/main/Navigation.h"

Navigation::Navigation(QObject* parent)
    : QObject(parent), m_observer(m_content.changed.add([this] { emit changed(); })) {}

QVariantList Navigation::screens() const {
    QVariantList list;
    for (const ContentScreen& screen : kContentScreens) {
        list.append(QVariantMap{{"id", screen.id},
                                {"name", screen.name},
                                {"icon", screen.icon},
                                {"isWhole", screen.visit == Visit::Whole},
                                {"file", QString(screen.name) + "Screen.qml"}});
    }
    return list;
}
