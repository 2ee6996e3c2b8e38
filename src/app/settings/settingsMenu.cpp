/*
 * Takes the rows that follow the sound card and adds the ones for version, build, audio graph,
 * render time, microphone and news. Texts and taps are lambdas that run when a row needs them, so
 * the returned code holds references: engine and tick must outlive it.
 */
#include "app/settings/settingsMenu.h"

#include "app/settings/soundSettings.h"
#include "core/text/numbers.h"

namespace {

std::string msText(double ms) { return formatNumber(ms, 2) + " ms"; }

/// The time that the slowest block took, beside the time that there is for one.
std::string renderTime(const QKAudioIO& audioIO, const PeriodicTick& tick) {
    if (!audioIO.isPlaying()) return "";
    // The time that one block lasts: 480 frames at 48000 Hz make 10 ms, and rendering that takes
    // longer can't keep up.
    const double blockMs =
        1000.0 * audioIO.getInt(QKAudioIO::kBlockFrames) / audioIO.getFloat(QKAudioIO::kSampleRate);
    return msText(tick.longestRenderMs()) + " of " + msText(blockMs);
}

}  // namespace

SettingsCode settingsMenu(AudioEngine& engine, const PeriodicTick& tick) {
    SettingsCode code = soundSettings(engine.audioIO());
    code["About.Version"].text = [] { return AppPreference::stringValueOf("Main.Version", ""); };
    code["About.Build"].text = [] {
        return AppPreference::stringValueOf("Main.Dsp.Revision", "") + ", " +
               AppPreference::stringValueOf("Main.Dsp.BuildTime", "");
    };
    code["System.dumpAudioGraph"].tapped = [&engine] { engine.graph().root().processor().Dump(0); };
    code["Sound.RenderTime"].text = [&engine, &tick] { return renderTime(engine.audioIO(), tick); };
    // The tap ends the state that shows the row.
    code["Sound.MuteMicrophone"] = {
        .isShown = [&engine] { return engine.mainModel().IsPlayingAnyway(); },
        .tapped = [&engine] { engine.mainModel().PlayAnyway(false); }};
    code["News.ResetIndex"].tapped = [] { AppPreference::setIntValue(0, "main.news.lastIndex"); };
    return code;
}
