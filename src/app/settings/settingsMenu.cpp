#include "app/settings/settingsMenu.h"

#include "app/settings/soundSettings.h"

SettingsCode settingsMenu(AudioEngine& engine) {
    SettingsCode code = soundSettings(engine.audioIO());
    code["About.Version"].text = [] { return AppPreference::stringValueOf("Main.Version", ""); };
    code["About.Build"].text = [] {
        return AppPreference::stringValueOf("Main.Dsp.Revision", "") + ", " +
               AppPreference::stringValueOf("Main.Dsp.BuildTime", "");
    };
    code["System.dumpAudioGraph"].tapped = [&engine] { engine.graph().root().processor().Dump(0); };
    return code;
}
