#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "core/events/Observers.h"

/// What was turned in a tool, by a finger, a key or a foot controller: "UpdateValueLabel".
class ValueNews : public QObject {
    Q_OBJECT
    QML_ELEMENT

public:
    explicit ValueNews(QObject* parent = nullptr);

signals:
    void turned(const QString& label, const QString& text);

private:
    Registration m_observer;
};
