#include "screens/settings/AppSetting.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "screens/settings/jsonVariant.h"

AppSetting::AppSetting(QObject* parent) : QObject(parent) {
    m_observer = AppPreference::addObserver([this](const std::string& key) {
        if (key == m_key.toStdString()) emit changed();
    });
}

QVariant AppSetting::value() const {
    const Json::Value& stored = AppPreference::file().value(m_key.toStdString());
    return stored.isNull() ? m_initial : toVariant(stored);
}

void AppSetting::setValue(const QVariant& value) {
    if (value == this->value()) return;
    AppPreference::file().set(m_key.toStdString(), toJson(value));
    AppPreference::announce(m_key.toStdString());
}
