#include "app/MainEvents.h"

#include <gtest/gtest.h>

#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "support/TempHome.h"

namespace {

void receive(const char* type, const char* text) {
    Json::Value info;
    info["type"] = type;
    info["value"] = text;
    postNotification({"MidiManagerReceiveMidi", "", info});
}

}  // namespace

TEST(MainEvents, controllersMoveTheVolumeAndShowTheTuner) {
    AudioEngine engine(std::make_shared<FakeAudio>());
    OutputVolume volume(engine);
    ContentSwitcher content;
    const MainEvents events(volume, content);

    constexpr std::pair<const char*, float> kTexts[] = {
        {"HARVO Main.Volume 0.25", 0.25f}, {"HARVO Main.Volume 7", 1.0f},
        {"HARVO Main.Volume nan", 1.0f},   {"HARVO Main.Volume 0.5", 0.5f},
        {"HARVO Main.Volume", 0.5f},       {"HARVO Main.Volume 0.1 x", 0.5f}};
    for (const auto& [text, position] : kTexts) {
        receive("SE", text);
        EXPECT_EQ(volume.value(), position) << text;
    }
    receive("CC", "HARVO Main.Volume 0.9");
    EXPECT_EQ(EventManager::sharedInstance().valueForEvent("Main.Volume").asFloat(), 0.5f);

    const auto toggle = [](int how) {
        Json::Value param;
        param["value"] = how;
        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle", param);
    };
    constexpr std::tuple<int, int, int> kSteps[] = {
        // from       how  to
        {kSongScreen, 1, kTunerScreen},     {kTunerScreen, 1, kTunerScreen},
        {kTunerScreen, 2, kSongScreen},     {kSettingsScreen, 2, kTunerScreen},
        {kTunerScreen, 0, kSettingsScreen}, {kSongScreen, 0, kSongScreen},
        {kLiveScreen, 2, kLiveScreen}};
    for (const auto& [from, how, to] : kSteps) {
        content.switchToId(from);
        toggle(how);
        EXPECT_EQ(content.current().id, to) << from << " " << how;
    }
    content.switchToId(kSongScreen);
    for (const int to : {kTunerScreen, kSongScreen}) {  // a pedal that sends no value
        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle");
        EXPECT_EQ(content.current().id, to);
    }
}

TEST(MainEvents, notificationsShowCloudAndReturnFromIt) {
    AudioEngine engine(std::make_shared<FakeAudio>());
    OutputVolume volume(engine);
    ContentSwitcher content;
    const MainEvents events(volume, content);
    content.switchToId(kSongScreen);
    constexpr std::tuple<int, const char*, int> kSteps[] = {
        {kSongScreen, "ShowCloudNavigationView", kCloudScreen},
        {kCloudScreen, "DismissCloudNavigationView", kSongScreen},
        {kLiveScreen, "DismissCloudNavigationView", kLiveScreen}};
    for (const auto& [from, name, to] : kSteps) {
        content.switchToId(from);
        postNotification({name, "", {}});
        EXPECT_EQ(content.current().id, to) << name;
    }
}
