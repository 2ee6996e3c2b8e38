#include "app/services/recordedServices.h"

#include <QDateTime>
#include <QFile>

#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/folders.h"

namespace {

void record(const std::string& service, const std::string& what, const Json::Value& details = {}) {
    if (stringIn(secretSettings().value(service + ".Id")).empty()) return;
    Json::Value line;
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

class RecordedUsage : public UsageReports {
    void logEvent(const std::string& name, const Json::Value& parameters,
                  const std::string& category) override {
        Json::Value details;
        details["category"] = category;
        details["parameters"] = parameters;
        record("Usage", name, details);
    }
};

class RecordedCrashes : public CrashReports {
    void start() override { record("CrashReports", "start"); }
};

class RecordedPush : public PushService {
    void start(std::function<void(const PushMessage&)>) override { record("Push", "start"); }
};

class RecordedBadge : public IconBadge {
    void setNumber(int number) override { record("Badge", "setNumber", number); }
};

class RecordedReview : public StoreReview {
    void ask() override { record("StoreReview", "ask"); }
};

}  // namespace

OutsideServices recordedServices() {
    return {std::make_unique<RecordedUsage>(), std::make_unique<RecordedCrashes>(),
            std::make_unique<RecordedPush>(), std::make_unique<RecordedBadge>(),
            std::make_unique<RecordedReview>()};
}
