#pragma once

#include <QVariant>

#include "core/formats/json.h"

// The plain values of settings on their way to QML and back: texts, numbers, true and false.

inline Json::Value toJson(const QVariant& value) {
    if (value.typeId() == QMetaType::Bool) return value.toBool();
    if (value.typeId() == QMetaType::QString) return value.toString().toStdString();
    return value.toDouble();
}

inline QVariant toVariant(const Json::Value& value) {
    if (value.isBool()) return value.asBool();
    if (value.isString()) return QString::fromStdString(value.asString());
    return numberIn(value);
}
