#include "engine/chain/CFx.h"

#include <gtest/gtest.h>

#include "EngineFx.h"
#include "engine/graph/AudioProcessorGroup.h"

namespace {

struct Watcher : IFxObserver {
    void OnFxActiveStateChanged(CFx* fx) override { log += fx->active ? "on " : "off "; }
    void OnFxParameterValueChanged(CFx*, int index) override { log += std::to_string(index) + " "; }
    std::string log;
};

}  // namespace

TEST(CFx, tellsObserversOfEverySwitchAndEveryValue) {
    TestDescriptor<GainFx> descriptor(L"Größe");
    Watcher watcher;
    const std::unique_ptr<CFx> fx(descriptor.CreateFx());
    fx->addObserver(&watcher);
    fx->Deactivate();
    fx->ActivateFx();
    fx->ActivateFx();
    fx->SetParameter(1, 0.35f);
    fx->SetParameter(2, 0.9f);
    fx->SetParameter(1, NAN);
    fx->Deactivate();
    EXPECT_EQ(watcher.log, "on 1 2 1 off ");
    EXPECT_EQ(fx->GetName(), "Größe");
    EXPECT_EQ(fx->GetParameterText(1), L"3.5");
    EXPECT_EQ(fx->GetParameter(1), 0.35f);

    for (const int wrong : {2, -1}) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(fx->GetParameter(wrong), 0.0f);
        const std::string said = testing::internal::GetCapturedStdout();
        EXPECT_NE(said.find("index exceeds fx's total parameter count.\t[CFx.cpp:"), said.npos);
        EXPECT_NE(said.find("Größe's total parameter count is 2,but trying to assign param index:" +
                            std::to_string(wrong)),
                  said.npos);
    }
}

TEST(CFx, passesTheSoundWithoutAnEffect) {
    TestDescriptor<GainFx> descriptor(L"Unknown");
    CFx fx(&descriptor, nullptr);
    fx.ActivateFx();
    fx.ResetFx();
    fx.Settle();
    fx.PushFormat({}, kAllChanged);
    Player player;
    EXPECT_EQ(player.play(fx, {{1, 2}, {3, 4}}), (Sound{{1, 2}, {3, 4}}));
    EXPECT_TRUE(player.wrote);
    EXPECT_EQ(fx.GetParameterCount(), 0);
}

// Splitters and mixers work on two pairs of channels, whatever the chain has.
TEST(CFx, givesRoutingEffectsTheirSecondPair) {
    class Splitter : public FxCommon {
    public:
        int32_t getParameterCount() override { return 0; }
        void getChannelType(int32_t* type) override { *type = 2; }
        void process(const ProcessParam& param) override {
            for (int c = 0; c < 4; ++c) {
                for (int i = 0; i < param.iFrames; ++i) {
                    param.ppOutputs[c][i] = param.ppInputs[c][i] + param.ppSideChainInputs[c][i];
                }
            }
        }
    };
    TestDescriptor<Splitter> descriptor(L"Splitter");
    const std::unique_ptr<CFx> fx(descriptor.CreateFx());
    qk::audioprocessor::SerialAudioProcessorGroup group;
    group.Insert(0, fx.get());
    group.Activate();
    Player player;
    EXPECT_EQ(player.play(group, {{1, 2}, {3, 4}}), (Sound{{2, 4}, {6, 8}}));
    EXPECT_EQ(player.play(group, {{1, 2}}), (Sound{{2, 4}}));
}
