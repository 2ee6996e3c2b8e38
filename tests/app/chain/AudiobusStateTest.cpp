#include "app/chain/audiobusState.h"

#include <gtest/gtest.h>

#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "support/TempHome.h"

TEST(audiobusState, bringsBackWhatItHoldsAndNothingElse) {
    MainController controller(std::make_shared<FakeAudio>());
    ASSERT_TRUE(controller.start());
    SoundFlowModel& model = controller.engine.chain();
    const auto play = [&](const char* effect) {
        model.Clear();
        model.Fxs().Insert(0, model.Manager().FindDescriptor(effect)->CreateFx());
    };
    play("Plexi");
    controller.volume.setOutputVolumeToValue(0.25f);
    IMetronome& metronome = controller.practice->metronome;
    metronome.setTempo(87.0f);
    const Json::Value state = audiobusStateDictionaryForCurrentState();

    play("Noisegate");
    controller.volume.setOutputVolumeToValue(0.5f);
    Json::Value tempoOnly;
    tempoOnly["beatsPerMin"] = 120;
    loadStateFromAudiobusStateDictionary(tempoOnly);
    EXPECT_EQ(metronome.getTempo(), 120.0f);
    EXPECT_EQ(controller.volume.value(), 0.5f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Noisegate");

    loadStateFromAudiobusStateDictionary(state);
    EXPECT_EQ(metronome.getTempo(), 87.0f);
    EXPECT_EQ(controller.volume.value(), 0.25f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Plexi");
}
