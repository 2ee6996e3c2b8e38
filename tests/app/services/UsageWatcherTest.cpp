/*
 * Runs a whole MainController on fake audio and compares what the usage log took down with an
 * exact sequence, so a missing, doubled or misplaced entry fails. One test walks through chain,
 * presets and tuner; the other gives outside services their ids, starts, goes to the background
 * and returns. Both lay down the stored settings first and make the controller afterwards.
 */
#include <gtest/gtest.h>

#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "app/presets/PresetController.h"
#include "audio/FakeAudio.h"
#include "support/UsageLog.h"

TEST_F(UsageLogTest, aWalkThroughChainPresetsAndTunerLeavesItsEventsInOrder) {
    switchOn();
    // Stored values can outlive a controller, so both are removed before this one is made.
    AppPreference::removeValueOf("Main.InitContentId");
    AppPreference::removeValueOf("AnalyticsService.time.event.key");
    MainController controller(std::make_shared<FakeAudio>());
    ASSERT_TRUE(controller.start());
    SoundFlowModel& model = controller.engine.chain();
    model.Fxs().Insert(0, model.Manager().FindDescriptor("Plexi")->CreateFx());
    model.Fxs().At(0)->ActivateFx();
    EXPECT_EQ(events().back(), "screen HarvoView");  // its time is told when it goes off
    model.Fxs().At(0)->Deactivate();
    controller.content.switchToId(kPresetsScreen);
    const PresetSlot mine = controller.presets->at(7);
    controller.presets->remove({mine});
    // The slot was emptied just above, so this save is logged as CreatePreset; the same call again
    // finds it filled and is logged as SavePreset.
    controller.presets->save(mine, "Mine", {});
    controller.presets->save(mine, "Mine", {});
    controller.presets->play(7);
    EXPECT_EQ(lines("crashes").back()["details"]["PresetName"], "Mine");
    controller.presets->remove({mine});
    controller.content.switchToId(kTunerScreen);
    controller.content.switchToId(kChainScreen);
    const std::string chainLoaded = "loadContentView_SoundFlowController";
    EXPECT_EQ(events(), (std::vector<std::string>{
                            "configure", "screen HarvoView", "AmpActiveTime", chainLoaded,
                            "CreatePreset", "SavePreset", "LoadPreset", "OpenHarvoViewTime",
                            "screen Tuner", "OpenTunerTime", chainLoaded, "screen HarvoView"}));
}

TEST_F(UsageLogTest, servicesAreCalledAtTheStartAndAtEveryReturn) {
    const char* const kServices[] = {"CrashReports.Id", "Social.Id", "Push.Id", "Badge.Id",
                                     "MusicMetadata.Id"};
    for (const char* id : kServices) secretSettings().set(id, "some id");
    MainController controller(std::make_shared<FakeAudio>());
    ASSERT_TRUE(controller.start());
    controller.enterBackground();
    controller.becomeActive();
    for (const char* id : kServices) secretSettings().set(id, {});
    std::string calls;
    for (const Json::Value& line : lines()) calls += line["what"].asString() + " ";
    // The pair "activate setKeys" stands here twice, once for the start and once for the return.
    EXPECT_EQ(calls, "start launch register start setNumber activate setKeys activate setKeys ");
}
