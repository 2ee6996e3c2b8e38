/*
 * Ties one stored setting, picked by its key, to a property that can be read and written.
 * changed() is emitted when that key is announced, whoever changed it.
 */
#include "screens/settings/AppSetting.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/initialSettings.h"
#include "screens/settings/jsonVariant.h"

AppSetting::AppSetting(QObject* parent) : QObject(parent) {
    m_observer = AppPreference::addObserver([this](const std::string& key) {
        if (key == m_key.toStdString()) emit changed();
    });
}

// A stored value goes first, then the screen's own initial one, then the program's initial setting
// for the key.
QVariant AppSetting::value() const {
    const std::string key = m_key.toStdString();
    const Json::Value& stored = AppPreference::file().value(key);
    if (!stored.isNull()) return toVariant(stored);
    return m_initial.isValid() ? m_initial : toVariant(initialSetting(key));
}

void AppSetting::setValue(const QVariant& value) {
    // This compares with the value in effect, so setting what already holds by default stores
    // nothing.
    if (value == this->value()) return;
    // Storing goes before announcing, so that observers read the new value.
    AppPreference::file().set(m_key.toStdString(), toJson(value));
    AppPreference::announce(m_key.toStdString());
}
