#include "app/services/OutsideServices.h"

#include <QDateTime>
#include <QFile>
#include <QLocale>

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/folders.h"

namespace {

constexpr char kUsage[] = "Usage";
/// The starts of the timed events, by name, in seconds since 1970.
constexpr char kStarts[] = "AnalyticsService.time.event.key";

bool isOn(const std::string& service) {
    return !stringIn(secretSettings().value(service + ".Id")).empty();
}

double secondsNow() { return static_cast<double>(QDateTime::currentMSecsSinceEpoch()) / 1000.0; }

Json::Value asObject(const Json::Value& value) {
    return value.isObject() ? value : Json::Value(Json::objectValue);
}

}  // namespace

void askService(const std::string& service, const std::string& what, const Json::Value& details,
                const char* receiver) {
    if (!isOn(service)) return;
    Json::Value line;
    if (receiver) line["receiver"] = receiver;
    line["time"] = QDateTime::currentDateTimeUtc().toString(Qt::ISODate).toStdString();
    line["service"] = service;
    line["what"] = what;
    if (!details.isNull()) line["details"] = details;
    Json::StreamWriterBuilder onOneLine;
    onOneLine["indentation"] = "";
    QFile file(statePath() / "services.jsonl");
    if (!file.open(QFile::Append, QFile::ReadOwner | QFile::WriteOwner)) return;
    file.write(QByteArray::fromStdString(Json::writeString(onOneLine, line) + "\n"));
}

void AnalyticsService::initializeServices() {
    const QString currency = QLocale().currencySymbol(QLocale::CurrencyIsoCode);
    askService(kUsage, "configure", {}, "analytics");
    askService(kUsage, "start",
               jsonObject({{"advertisingId", true}, {"currency", currency.toStdString()}}),
               "tracker");
}

void AnalyticsService::logPageview(const std::string& name, const std::string& screenClass) {
    askService(kUsage, "screen", jsonObject({{"name", name}, {"class", screenClass}}), "analytics");
    askService(kUsage, "screen", jsonObject({{"name", name}}), "tracker");
}

void AnalyticsService::logEvent(const std::string& name, const Json::Value& parameters,
                                const std::string& category) {
    const auto hit = [&name](const std::string& of, const std::string& label,
                             const Json::Value& value) {
        const Json::Value details =
            jsonObject({{"category", of}, {"label", label}, {"value", value}});
        askService(kUsage, name, details, "tracker");
    };
    askService(kUsage, name, parameters, "analytics");
    hit(category, "", {});
    for (const std::string& key : asObject(parameters).getMemberNames()) {
        hit("", key, parameters[key]);
    }
    askService(kUsage, name, parameters, "crashes");
}

void AnalyticsService::startTimedEvent(const std::string& name) {
    if (!isOn(kUsage)) return;
    Json::Value starts = asObject(AppPreference::file().value(kStarts));
    starts[name] = secondsNow();
    AppPreference::file().set(kStarts, starts);
}

void AnalyticsService::endTimedEvent(const std::string& name, const Json::Value& parameters,
                                     const std::string& category) {
    Json::Value starts = AppPreference::file().value(kStarts);
    if (!isOn(kUsage) || !member(starts, name).isNumeric()) return;
    Json::Value timed = asObject(parameters);
    timed["time_event_duration"] = secondsNow() - starts[name].asDouble();
    logEvent(name, timed, category);
    starts.removeMember(name);
    AppPreference::file().set(kStarts, starts);
}
