#include "app/DspBuildInfo.h"

#include "core/AppPreference.h"

DspBuildInfo getDspBuildInfo() {
#ifdef __OPTIMIZE__
    constexpr int32_t kConfigType = 2;
#else
    constexpr int32_t kConfigType = 1;
#endif
    return {kConfigType, __DATE__, __TIME__, VOXARI_REVISION, VOXARI_VERSION};
}

void recordBuildInfo() {
    const DspBuildInfo build = getDspBuildInfo();
    AppPreference::setStringValue(build.configType == 1 ? "Debug" : "Release",
                                  "Main.Dsp.ConfigType");
    AppPreference::setStringValue(build.buildDate + " " + build.buildTime, "Main.Dsp.BuildTime");
    AppPreference::setStringValue(build.revision, "Main.Dsp.Revision");
    AppPreference::setStringValue(build.version, "Main.Version");
}
