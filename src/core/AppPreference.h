#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "core/events/notifications.h"

class SettingsFile;

/// Posted after a setting has changed; the sender is its key, the info the key with the new value.
inline constexpr char kAppSettingChanged[] = "kAppSettingChanged";

/// The player's settings, by keys such as "Main.HighSoundQuality". A value stored as another type
/// is converted: a text of digits reads as a number. Setting a value tells nobody: whoever wants
/// observers to follow calls announce afterwards. Main thread.
class AppPreference {
public:
    static bool boolValueOf(const std::string& key, bool withDefault);
    static int32_t intValueOf(const std::string& key, int32_t withDefault);
    static float floatValueOf(const std::string& key, float withDefault);
    static std::string stringValueOf(const std::string& key, const std::string& withDefault);
    /// From the disk, without loading the settings: for the time before this process is known to be
    /// the only one, when another may still write them.
    static bool peekBool(const std::string& key);

    static void setBoolValue(bool value, const std::string& key);
    static void setIntValue(int32_t value, const std::string& key);
    /// A value that isn't finite is ignored.
    static void setFloatValue(float value, const std::string& key);
    static void setStringValue(const std::string& value, const std::string& key);
    static void removeValueOf(const std::string& key);

    static void announce(const std::string& key);
    /// Called with the key of every setting that is announced.
    [[nodiscard]] static Registration addObserver(std::function<void(const std::string&)> onChange);

    /// The file behind it, for values of other shapes and for writing at once.
    static SettingsFile& file();
};

/// Keys and secrets of services, and log-ins. Kept apart, so that no report of the player's
/// settings can hold them.
SettingsFile& secretSettings();

/// Of a setting that has a row in a pane of the settings: its default stands there, and only there.
template <class Value>
Value settingOf(const std::string& key) = delete;
template <>
bool settingOf(const std::string& key);
template <>
int32_t settingOf(const std::string& key);
template <>
std::string settingOf(const std::string& key);

// Of the others.

inline bool settingOf(const std::string& key, bool initial) {
    return AppPreference::boolValueOf(key, initial);
}
inline int32_t settingOf(const std::string& key, int32_t initial) {
    return AppPreference::intValueOf(key, initial);
}
inline float settingOf(const std::string& key, float initial) {
    return AppPreference::floatValueOf(key, initial);
}
inline std::string settingOf(const std::string& key, const std::string& initial) {
    return AppPreference::stringValueOf(key, initial);
}

/// Follows one setting: the handler gets its value whenever it is announced, until the observer
/// dies. A setting that has gone reads 0, false or "".
template <class Value>
class AppSettingObserver {
public:
    using Handler = std::function<void(Value)>;

    AppSettingObserver() = default;
    /// With fireRightAway, the handler is called once before this returns, with `withDefault` if
    /// there is no value yet.
    AppSettingObserver(Handler handler, const std::string& key, Value withDefault,
                       bool fireRightAway) {
        if (fireRightAway) handler(settingOf(key, std::move(withDefault)));
        m_registration = AppPreference::addObserver(
            [handler = std::move(handler), key](const std::string& changed) {
                if (changed == key) handler(settingOf(key, Value()));
            });
    }
    /// For a setting that has a row in a pane. The handler is called once before this returns.
    AppSettingObserver(Handler handler, const std::string& key) {
        handler(settingOf<Value>(key));
        m_registration = AppPreference::addObserver(
            [handler = std::move(handler), key](const std::string& changed) {
                if (changed == key) handler(settingOf<Value>(key));
            });
    }
    void invalidate() { m_registration.reset(); }

private:
    Registration m_registration;
};

using AppBoolSettingObserver = AppSettingObserver<bool>;
using AppIntSettingObserver = AppSettingObserver<int32_t>;
using AppFloatSettingObserver = AppSettingObserver<float>;
using AppStringSettingObserver = AppSettingObserver<std::string>;
