#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

/// Whether Cloud is shown as web pages in this run.
class ConsoleChoice : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// "Cloud.WebConsole" was on at the start, and nothing stands in the way.
    Q_PROPERTY(bool isOn READ isOn CONSTANT)
    /// Why the player doesn't get the pages that he chose, or empty.
    Q_PROPERTY(QString obstacle READ obstacle CONSTANT)

public:
    using QObject::QObject;

    /// Before the application object exists. What WebEngine needs then makes every start slower, so
    /// it is done only while the setting is on.
    static void prepare();

    bool isOn() const;
    QString obstacle() const;
};
