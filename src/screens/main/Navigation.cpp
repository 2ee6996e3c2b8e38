#include "screens/main/Navigation.h"

#include <QFile>

Navigation::Navigation(QObject* parent)
    : QObject(parent), m_observer(m_content.changed.add([this] { emit changed(); })) {}

QVariantList Navigation::screens() const {
    QVariantList list;
    for (const ContentScreen& screen : kContentScreens) {
        const QString file = QString(screen.name) + "Screen.qml";
        const bool exists = QFile::exists(":/qt-project.org/imports/Voxari/" + file);
        list.append(QVariantMap{{"id", screen.id},
                                {"name", screen.name},
                                {"icon", screen.icon},
                                {"isWhole", screen.visit == Visit::Whole},
                                {"file", exists ? file : "Placeholder.qml"}});
    }
    return list;
}
