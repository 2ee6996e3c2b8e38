/*
 * Takes the state as JSON with one volume and one effect, changes both, and loads first a partial
 * and then the full state. What a state doesn't hold must stay as it is.
 */
#include "screens/main/audiobusState.h"

#include <gtest/gtest.h>

#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "screens/chain/SoundFlowController.h"
#include "screens/main/presetRequests.h"
#include "support/TempHome.h"

TEST(audiobusState, bringsBackWhatItHoldsAndNothingElse) {
    MainController controller(std::make_shared<FakeAudio>());
    ASSERT_TRUE(controller.start());
    SoundFlowModel& model = controller.engine.chain();
    SoundFlowController chain(model);
    const Registration requests = followPresetRequests(chain);
    const auto play = [&](const char* effect) {
        model.Clear();
        // The chain was emptied just before, so the new effect is the one that At(0) finds.
        model.Fxs().Insert(0, model.Manager().FindDescriptor(effect)->CreateFx());
    };
    play("Plexi");
    controller.volume.setOutputVolumeToValue(0.25f);
    const Json::Value state = audiobusStateDictionaryForCurrentState();

    play("Noisegate");
    controller.volume.setOutputVolumeToValue(0.5f);
    Json::Value volumeOnly;
    // Far out of range: 7 arrives as 1.0. No preset comes with it, so Noisegate must stay.
    volumeOnly["mainVolume"] = 7;
    loadStateFromAudiobusStateDictionary(volumeOnly);
    EXPECT_EQ(controller.volume.value(), 1.0f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Noisegate");

    loadStateFromAudiobusStateDictionary(state);
    EXPECT_EQ(controller.volume.value(), 0.25f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Plexi");
}
