#include "app/ContentSwitcher.h"

#include <gtest/gtest.h>

#include "core/AppPreference.h"
#include "support/TempHome.h"

TEST(ContentSwitcher, remembersWhereThePlayerWorks) {
    struct Step {
        int to, shown, back, restored;
    };
    constexpr Step kSteps[] = {
        {kTunerScreen, kTunerScreen, kTunerScreen, kTunerScreen},
        {kLooperScreen, kLooperScreen, kLooperScreen, kLooperScreen},
        {kCloudScreen, kCloudScreen, kLooperScreen, kLooperScreen},
        {kLiveScreen, kLiveScreen, kLooperScreen, kLooperScreen},
        {99, kLiveScreen, kLooperScreen, kLooperScreen},
        {kPresetsScreen, kPresetsScreen, kPresetsScreen, kPresetsScreen},
    };
    ContentSwitcher content;
    for (const Step& step : kSteps) {
        SCOPED_TRACE(step.to);
        content.switchToId(step.to);
        EXPECT_EQ(content.current().id, step.shown);
        ContentSwitcher next;
        next.restore();
        EXPECT_EQ(next.current().id, step.restored);
        ContentSwitcher copy = content;
        copy.goBack();
        EXPECT_EQ(copy.current().id, step.back);
    }
}

TEST(ContentSwitcher, theTunerClosesToWhereItWasOpened) {
    ContentSwitcher content;
    content.switchToId(kSongScreen);
    content.switchToId(kSettingsScreen);
    content.switchToId(kTunerScreen);
    content.switchToId(kLiveScreen);
    content.goBack();
    EXPECT_EQ(content.current().id, kTunerScreen);
    content.closeTuner();
    EXPECT_EQ(content.current().id, kSettingsScreen);
    content.goBack();
    EXPECT_EQ(content.current().id, kSongScreen) << "never to the tuner that was closed";
}

TEST(ContentSwitcher, startsWithTheChainWhenTheSettingIsUnknown) {
    AppPreference::setIntValue(1234, "Main.InitContentId");
    ContentSwitcher content;
    content.restore();
    EXPECT_EQ(content.current().id, kChainScreen);
}
