#include "app/services/recordedServices.h"

#include <QDateTime>
#include <QFile>

#include "app/services/AnalyticsService.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/folders.h"

namespace {

bool isOn(const std::string& service) {
    return !stringIn(secretSettings().value(service + ".Id")).empty();
}

void record(const std::string& service, const std::string& what, const Json::Value& details = {},
            const char* receiver = nullptr) {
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

class RecordedAnalytics : public AppAnalytics {
    void configure() override { record("Usage", "configure", {}, "analytics"); }
    void setScreen(const std::string& name, const std::string& screenClass) override {
        record("Usage", "screen", jsonObject({{"name", name}, {"class", screenClass}}),
               "analytics");
    }
    void logEvent(const std::string& name, const Json::Value& parameters) override {
        record("Usage", name, parameters, "analytics");
    }
};

class RecordedTracker : public WebTracker {
    void start(const std::string& currencyCode) override {
        record("Usage", "start", jsonObject({{"advertisingId", true}, {"currency", currencyCode}}),
               "tracker");
    }
    void sendScreenView(const std::string& name) override {
        record("Usage", "screen", jsonObject({{"name", name}}), "tracker");
    }
    void sendEvent(const std::string& category, const std::string& action, const std::string& label,
                   const Json::Value& value) override {
        record("Usage", action,
               jsonObject({{"category", category}, {"label", label}, {"value", value}}), "tracker");
    }
};

class RecordedCrashEvents : public CrashEvents {
    void logCustomEvent(const std::string& name, const Json::Value& attributes) override {
        record("Usage", name, attributes, "crashes");
    }
};

std::unique_ptr<UsageReports> recordedUsage() {
    return std::make_unique<AnalyticsService>(
        AnalyticsService::Receivers{std::make_unique<RecordedAnalytics>(),
                                    std::make_unique<RecordedTracker>(),
                                    std::make_unique<RecordedCrashEvents>()},
        [] { return isOn("Usage"); });
}

class RecordedCrashes : public CrashReports {
    void start() override { record("CrashReports", "start"); }
};

class RecordedPush : public PushService {
    void registerForNotifications() override { record("Push", "register"); }
    void start(std::function<void(const PushMessage&)>) override { record("Push", "start"); }
};

class RecordedBadge : public IconBadge {
    void setNumber(int number) override { record("Badge", "setNumber", number); }
};

class RecordedReview : public StoreReview {
    void ask() override { record("StoreReview", "ask"); }
};

class RecordedSocial : public SocialNetwork {
    void launch() override { record("Social", "launch"); }
    void activate() override { record("Social", "activate"); }
};

class RecordedMusic : public MusicMetadata {
    void setKeys() override { record("MusicMetadata", "setKeys"); }
};

}  // namespace

OutsideServices recordedServices() {
    return {recordedUsage(),
            std::make_unique<RecordedCrashes>(),
            std::make_unique<RecordedPush>(),
            std::make_unique<RecordedBadge>(),
            std::make_unique<RecordedReview>(),
            std::make_unique<RecordedSocial>(),
            std::make_unique<RecordedMusic>()};
}
