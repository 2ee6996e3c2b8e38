/*
 * Moves the player's sound choice in and out of the settings and remembers which choice last
 * worked. SoundTrial writes a mark before a new choice is used and clears it once sound has run; a
 * mark still there at the next start shows that the choice failed.
 */
#include "audio/SoundChoice.h"

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

namespace {

constexpr char kGood[] = "Main.GoodSound";
constexpr char kTried[] = "Main.TriedSound";

// hasFailed compares whole objects, so a new field of SoundChoice belongs here and in lastGood.
Json::Value toJson(const SoundChoice& choice) {
    Json::Value json;
    json["device"] = choice.device;
    json["highQuality"] = choice.highQuality;
    json["ultraLowLatency"] = choice.ultraLowLatency;
    return json;
}

}  // namespace

SoundChoice SoundChoice::inSettings() {
    return {settingOf<std::string>(kAudioDevice), settingOf<bool>(kHighSoundQuality),
            settingOf<bool>(kUltraLowLatency)};
}

void SoundChoice::putIntoSettings() const {
    // Read before anything is stored, to find the changes. All three values are stored before the
    // first announcement, so a listener never reads a half-changed choice.
    const SoundChoice before = inSettings();
    AppPreference::setStringValue(device, kAudioDevice);
    AppPreference::setBoolValue(highQuality, kHighSoundQuality);
    AppPreference::setBoolValue(ultraLowLatency, kUltraLowLatency);
    if (device != before.device) AppPreference::announce(kAudioDevice);
    if (highQuality != before.highQuality) AppPreference::announce(kHighSoundQuality);
    if (ultraLowLatency != before.ultraLowLatency) AppPreference::announce(kUltraLowLatency);
}

SoundChoice SoundTrial::lastGood() {
    const Json::Value& good = AppPreference::file().value(kGood);
    const Json::Value& device = member(good, "device");
    const Json::Value& quality = member(good, "highQuality");
    const Json::Value& latency = member(good, "ultraLowLatency");
    // A missing or mistyped value falls back to the default of SoundChoice: "", true and false.
    return {device.isString() ? device.asString() : "", !quality.isBool() || quality.asBool(),
            latency.isBool() && latency.asBool()};
}

void SoundTrial::begin(const SoundChoice& choice) {
    SettingsFile& file = AppPreference::file();
    // A choice that has already proved good needs no trial and leaves no mark.
    if (choice == lastGood()) return;
    file.set(kTried, toJson(choice));
    (void)file.flush();  // what follows may be the end of the program
}

bool SoundTrial::hasFailed(const SoundChoice& choice) {
    return choice != lastGood() && AppPreference::file().value(kTried) == toJson(choice);
}

void SoundTrial::passed(const SoundChoice& choice) {
    SettingsFile& file = AppPreference::file();
    if (choice != lastGood()) file.set(kGood, toJson(choice));
    breakOff();
}

// Stores null, which equals no object from toJson, so hasFailed is false afterwards.
void SoundTrial::breakOff() { AppPreference::file().set(kTried, {}); }
