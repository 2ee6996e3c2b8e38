#include "app/services/ratingPrompt.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

namespace {
constexpr int64_t kThreeDays = 3 * 24 * 3600;
constexpr int32_t kEnoughStarts = 10;
}  // namespace

bool isTimeToRate(const std::string& version, int64_t secondsSince1970) {
    const std::string asked = version + "_hasShowned";
    const std::string installed = version + "_installedTimeStamp";
    const std::string starts = version + "_openTimes";
    if (AppPreference::boolValueOf(asked, false)) return false;

    SettingsFile& settings = AppPreference::file();
    if (settings.value(installed).isNull()) {
        settings.set(installed, Json::Int64{secondsSince1970});
    }
    const int32_t before = AppPreference::intValueOf(starts, 0);
    AppPreference::setIntValue(before + 1, starts);

    const auto age = static_cast<double>(secondsSince1970) - numberIn(settings.value(installed));
    const bool isTime = age >= kThreeDays && before >= kEnoughStarts;
    if (isTime) AppPreference::setBoolValue(true, asked);
    return isTime;
}
