#include "core/AppPreference.h"

#include <cmath>

#include "core/SettingsFile.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/initialSettings.h"
#include "core/text/numbers.h"

namespace {
std::filesystem::path settingsPath() { return configPath() / "settings.json"; }
}  // namespace

SettingsFile& AppPreference::file() {
    static SettingsFile settings(settingsPath());
    return settings;
}

bool AppPreference::peekBool(const std::string& key) {
    const auto text = readWhole(settingsPath(), 1 << 20);
    const auto values = text ? parseJson(*text) : Failure{text.error()};
    return values && boolIn(member(*values, key));
}

SettingsFile& secretSettings() {
    static SettingsFile secrets(configPath() / "secrets.json", Copies::None);
    return secrets;
}

bool AppPreference::boolValueOf(const std::string& key, bool withDefault) {
    const Json::Value& value = file().value(key);
    return value.isNull() ? withDefault : boolIn(value);
}

int32_t AppPreference::intValueOf(const std::string& key, int32_t withDefault) {
    const Json::Value& value = file().value(key);
    return value.isNull() ? withDefault : toInt(numberIn(value));
}

float AppPreference::floatValueOf(const std::string& key, float withDefault) {
    const Json::Value& value = file().value(key);
    return value.isNull() ? withDefault : static_cast<float>(numberIn(value));
}

std::string AppPreference::stringValueOf(const std::string& key, const std::string& withDefault) {
    const Json::Value& value = file().value(key);
    return value.isNull() ? withDefault : stringIn(value);
}

template <>
bool settingOf(const std::string& key) {
    return AppPreference::boolValueOf(key, boolIn(initialSetting(key)));
}
template <>
int32_t settingOf(const std::string& key) {
    return AppPreference::intValueOf(key, toInt(numberIn(initialSetting(key))));
}
template <>
std::string settingOf(const std::string& key) {
    return AppPreference::stringValueOf(key, stringIn(initialSetting(key)));
}

void AppPreference::setBoolValue(bool value, const std::string& key) { file().set(key, value); }
void AppPreference::setIntValue(int32_t value, const std::string& key) { file().set(key, value); }
void AppPreference::setFloatValue(float value, const std::string& key) {
    if (std::isfinite(value)) file().set(key, value);
}
void AppPreference::setStringValue(const std::string& value, const std::string& key) {
    file().set(key, value);
}
void AppPreference::removeValueOf(const std::string& key) { file().set(key, Json::nullValue); }

void AppPreference::announce(const std::string& key) {
    Json::Value info;
    info[key] = file().value(key);
    postNotification({kAppSettingChanged, key, info});
}

Registration AppPreference::addObserver(std::function<void(const std::string&)> onChange) {
    return observeNotification(
        kAppSettingChanged,
        [onChange = std::move(onChange)](const Notification& n) { onChange(n.sender); });
}
