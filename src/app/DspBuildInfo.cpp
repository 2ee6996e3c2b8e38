#include "app/DspBuildInfo.h"

#include "core/AppPreference.h"

namespace {

/// The compiler puts a blank before a day of one digit.
std::string buildDate() {
    std::string date = __DATE__;
    if (date[4] == ' ') date[4] = '0';
    return date;
}

}  // namespace

DspBuildInfo getDspBuildInfo() {
#ifdef __OPTIMIZE__
    constexpr int32_t kConfigType = 2;
#else
    constexpr int32_t kConfigType = 1;
#endif
    return {kConfigType, buildDate(), __TIME__, VOXARI_REVISION, VOXARI_VERSION};
}

void recordBuildInfo() {
    const DspBuildInfo build = getDspBuildInfo();
    AppPreference::setStringValue(build.configType == 1 ? "Debug" : "Release",
                                  "Main.Dsp.ConfigType");
    AppPreference::setStringValue(build.buildDate + " " + build.buildTime, "Main.Dsp.BuildTime");
    AppPreference::setStringValue(build.revision, "Main.Dsp.Revision");
    AppPreference::setStringValue(build.version, "Main.Version");
}
