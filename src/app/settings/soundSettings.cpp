/*
 * Describes the state of the sound card in words for three rows: the device, the latency and the
 * priority. Building the code reads nothing from audioIO; the lambdas do so at every call, so the
 * texts follow the card, and audioIO must outlive the code that is returned.
 */
#include "app/settings/soundSettings.h"

#include <algorithm>

#include "audio/SoundChoice.h"
#include "core/AppPreference.h"
#include "core/text/numbers.h"

namespace {

std::vector<SettingsChoice> devices(const QKAudioIO& audioIO) {
    std::vector<SettingsChoice> choices{{"Automatic", ""}};
    for (const DeviceInfo& device : audioIO.devices()) choices.push_back({device.name, device.id});
    const std::string chosen = settingOf<std::string>(kAudioDevice);
    const auto isChosen = [&chosen](const SettingsChoice& one) { return one.value == chosen; };
    // A chosen device that is absent still gets an entry with its id, so that the present setting
    // stays among the choices.
    if (std::ranges::none_of(choices, isChosen)) choices.push_back({"Not plugged in", chosen});
    return choices;
}

std::string playingOn(const QKAudioIO& audioIO) {
    const std::string& trouble = audioIO.trouble();
    if (!audioIO.isPlaying()) return trouble.empty() ? "Looking for a sound card" : trouble;
    const int32_t rateHz = audioIO.deviceFormat().rateHz;
    // 44100 Hz leaves a remainder and reads 44.1, while 48000 Hz reads 48 without a decimal.
    const std::string kHz = formatNumber(rateHz / 1000.0, rateHz % 1000 ? 1 : 0);
    const std::string now = "Playing on " + audioIO.openDevice().name + " at " + kHz + " kHz";
    // While it plays, trouble is added to the text instead of replacing it.
    return trouble.empty() ? now : now + ". " + trouble;
}

std::string latency(const QKAudioIO& audioIO) {
    const auto ms = [](double seconds) { return formatNumber(1000.0 * seconds, 1) + " ms"; };
    if (audioIO.isServersPeriod()) {
        const DeviceFormat& format = audioIO.deviceFormat();
        // 1.0 makes this a floating division: 1024 frames at 48000 Hz give 21.3 ms.
        return "The sound server keeps its own buffer of " +
               ms(1.0 * format.frames / format.rateHz) +
               ", whatever is chosen here. Another is set where the server is started";
    }
    // The delay is told only while sound runs.
    const std::string now = audioIO.isPlaying() ? ", now " + ms(audioIO.delaySeconds()) : "";
    return "Less delay" + now + ". Turn off if you hear crackles";
}

SettingsRowCode priority(const QKAudioIO& audioIO) {
    const auto choose = [&audioIO](const char* unknown, const char* yes, const char* no) {
        return [&audioIO, unknown, yes, no]() -> std::string {
            // Has three states: empty until it is known, then true or false.
            const auto isRealtime = audioIO.isRealtime();
            return !isRealtime ? unknown : *isRealtime ? yes : no;
        };
    };
    return {.detail = choose("Known once the sound runs",
                             "The sound goes before all other work of this computer",
                             "Crackles are likely while other programs are busy. The package rtkit "
                             "helps; a JACK server must be started with it"),
            .text = choose("", "Yes", "No")};
}

}  // namespace

SettingsCode soundSettings(QKAudioIO& audioIO) {
    SettingsCode code;
    code[kAudioDevice] = {.detail = [&audioIO] { return playingOn(audioIO); },
                          .choices = [&audioIO] { return devices(audioIO); }};
    code[kUltraLowLatency].detail = [&audioIO] { return latency(audioIO); };
    code["Sound.Priority"] = priority(audioIO);
    return code;
}
