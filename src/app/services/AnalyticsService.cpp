/*
 * Passes usage reports on to three receivers, in the form that each takes. The switch is asked
 * anew at each call, so turning it off works at once. Timed events keep their starts in the
 * settings and end as ordinary events with a duration added.
 */
#include "app/services/AnalyticsService.h"

#include <QDateTime>
#include <QLocale>

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

namespace {

/// The starts of the timed events, by name, in seconds since 1970.
constexpr char kStarts[] = "AnalyticsService.time.event.key";

double secondsNow() { return static_cast<double>(QDateTime::currentMSecsSinceEpoch()) / 1000.0; }

Json::Value asObject(const Json::Value& value) {
    // JsonCpp fails on access by name to a string or number, so anything but an object counts as
    // an empty one.
    return value.isObject() ? value : Json::Value(Json::objectValue);
}

}  // namespace

void AnalyticsService::initializeServices() {
    if (!m_isOn()) return;
    m_to.app->configure();
    m_to.tracker->start(QLocale().currencySymbol(QLocale::CurrencyIsoCode).toStdString());
}

void AnalyticsService::logPageview(const std::string& name, const std::string& screenClass) {
    if (!m_isOn()) return;
    m_to.app->setScreen(name, screenClass);
    m_to.tracker->sendScreenView(name);
}

void AnalyticsService::logEvent(const std::string& name, const Json::Value& parameters,
                                const std::string& category) {
    if (!m_isOn()) return;
    m_to.app->logEvent(name, parameters);
    m_to.tracker->sendEvent(category, name, "", {});
    // A hit has room for one label and value, so {"a": 1, "b": 2} makes three: the event itself,
    // then one for each parameter with the event's name as the action.
    for (const std::string& key : asObject(parameters).getMemberNames()) {
        m_to.tracker->sendEvent("", name, key, parameters[key]);
    }
    m_to.crashes->logCustomEvent(name, parameters);
}

void AnalyticsService::startTimedEvent(const std::string& name) {
    if (!m_isOn()) return;
    Json::Value starts = asObject(AppPreference::file().value(kStarts));
    // A second start of the same name replaces the first.
    starts[name] = secondsNow();
    AppPreference::file().set(kStarts, starts);
}

void AnalyticsService::endTimedEvent(const std::string& name, const Json::Value& parameters,
                                     const std::string& category) {
    Json::Value starts = AppPreference::file().value(kStarts);
    // An end without a start reports nothing. While the switch is off, a stored start stays where
    // it is.
    if (!m_isOn() || !member(starts, name).isNumeric()) return;
    Json::Value timed = asObject(parameters);
    // In seconds by the system clock: a start at 100.0 and an end at 102.5 give 2.5. It replaces a
    // parameter of the same name.
    timed["time_event_duration"] = secondsNow() - starts[name].asDouble();
    logEvent(name, timed, category);
    // Otherwise a second end would report the event again.
    starts.removeMember(name);
    AppPreference::file().set(kStarts, starts);
}
