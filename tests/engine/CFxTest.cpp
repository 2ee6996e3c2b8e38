/*
 * Checks that a CFx tells its observers of switches and parameter changes, answers wrong indices
 * with 0 and a printed message, and passes the sound on when it has no effect inside. Watcher
 * gathers the calls in one string, so their order is checked as well.
 */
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
    // Index 2 lies past the two parameters of GainFx, yet observers are told of it.
    fx->SetParameter(2, 0.9f);
    // NaN is reported too but not stored: the value read below is still 0.35.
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
    // Player returns the input even when a node writes nothing, so equal sound alone wouldn't show
    // that the CFx wrote it.
    EXPECT_TRUE(player.wrote);
    EXPECT_EQ(fx.GetParameterCount(), 0);
}
