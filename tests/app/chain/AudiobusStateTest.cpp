#include "app/chain/audiobusState.h"

#include <gtest/gtest.h>

#include "app/ToolBench.h"
#include "app/chain/SoundFlowController.h"
#include "support/TempHome.h"

TEST(audiobusState, bringsBackWhatItHoldsAndNothingElse) {
    ToolBench controller;
    ASSERT_TRUE(controller.start());
    const SoundFlowController chain(controller.engine.chain());
    const AppParts app = controller.parts();
    SoundFlowModel& model = controller.engine.chain();
    const auto play = [&](const char* effect) {
        model.Clear();
        model.Fxs().Insert(0, model.Manager().FindDescriptor(effect)->CreateFx());
    };
    play("Plexi");
    controller.volume.setOutputVolumeToValue(0.25f);
    IMetronome& metronome = controller.practice->metronome;
    metronome.setTempo(87.0f);
    const Json::Value state = audiobusStateDictionaryForCurrentState(app);

    play("Noisegate");
    controller.volume.setOutputVolumeToValue(0.5f);
    Json::Value tempoOnly;
    tempoOnly["beatsPerMin"] = 120;
    ASSERT_TRUE(loadStateFromAudiobusStateDictionary(tempoOnly, app));
    EXPECT_EQ(metronome.getTempo(), 120.0f);
    EXPECT_EQ(controller.volume.value(), 0.5f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Noisegate");

    ASSERT_TRUE(loadStateFromAudiobusStateDictionary(state, app));
    EXPECT_EQ(metronome.getTempo(), 87.0f);
    EXPECT_EQ(controller.volume.value(), 0.25f);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Plexi");

    const char* const kDamaged[] = {
        R"({"beatsPerMin": 99, "presetData": "<VoxariPreset"})",
        R"({"beatsPerMin": 99, "presetData": 7})",
        R"({"beatsPerMin": 99, "mainVolume": "loud"})",
        R"({"beatsPerMin": 99, "mainVolume": 1e300})",
        R"([99])",
    };
    for (const char* text : kDamaged) {
        EXPECT_FALSE(loadStateFromAudiobusStateDictionary(*parseJson(text), app)) << text;
        EXPECT_EQ(audiobusStateDictionaryForCurrentState(app)["beatsPerMin"], state["beatsPerMin"])
            << text;
        EXPECT_EQ(controller.volume.value(), 0.25f) << text;
    }
}
