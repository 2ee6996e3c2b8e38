#include "app/chain/FxTrial.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <random>

#include "core/events/EventManager.h"
#include "support/TempHome.h"

namespace {

/// A gate that is off, and a head whose cabinet the player has switched off.
class FxTrialTest : public testing::Test {
protected:
    FxTrialTest() {
        for (const char* id : {"Noisegate", "Ulvo2.EvhOrrel", "olvex.cab2"}) {
            model.Fxs().Insert(model.Fxs().Count(), descriptor(id).CreateFx());
        }
        at(1).ActivateFx();
    }
    IFxDescriptor& descriptor(const char* id) { return *model.Manager().FindDescriptor(id); }
    CFx& at(int place) { return *model.Fxs().At(place); }

    SoundFlowModel model;
    SoundFlowController flow{model};
};

}  // namespace

TEST_F(FxTrialTest, eachEffectKeepsItsValuesAndTheFirstComesBackAsItWas) {
    at(1).SetParameter(2, 0.3f);
    flow.updatePresetDefaultParameters();
    at(1).SetParameter(2, 0.9f);
    flow.selectFx(&at(1));
    FxTrial trial(flow);
    trial.put(descriptor("Twin"));
    at(1).SetParameter(1, 0.11f);
    trial.put(descriptor("Ulvo2.EvhOrrel"));
    EXPECT_EQ(at(1).GetParameter(2), 0.9f);
    EXPECT_EQ(flow.defaultParameter(at(1), 2), 0.3f);
    EXPECT_TRUE(at(2).active) << "heard through a cabinet while it is tried";
    at(1).SetParameter(2, 0.5f);
    trial.put(descriptor("Twin"));
    EXPECT_EQ(at(1).GetParameter(1), 0.11f);

    trial.bringBack();
    EXPECT_EQ(at(1).GetName(), "Ulvo2.EvhOrrel");
    EXPECT_EQ(at(1).GetParameter(2), 0.9f);
    EXPECT_EQ(flow.defaultParameter(at(1), 2), 0.3f);
    EXPECT_FALSE(at(2).active);
    EXPECT_EQ(at(1).Trim(), 1.0f) << "as loud as before";
}

TEST_F(FxTrialTest, isHeardInAPlaceThatIsOff) {
    for (const char* id : {"Fuzz", "Noisegate"}) {
        flow.selectFx(&at(0));
        FxTrial trial(flow);
        trial.put(descriptor(id));
        EXPECT_TRUE(at(0).active);
        trial.bringBack();
        EXPECT_EQ(at(0).GetName(), "Noisegate");
        EXPECT_FALSE(at(0).active);
    }
}

TEST_F(FxTrialTest, theSoundCountsAsItWasUntilAnEffectIsChosen) {
    at(1).SetParameter(2, 0.3f);
    flow.updatePresetDefaultParameters();
    at(1).SetParameter(2, 0.9f);
    for (const auto& [place, id] : {std::pair{0, "Fuzz"}, {0, "Noisegate"}, {1, "Twin"}}) {
        SCOPED_TRACE(id);
        flow.selectFx(&at(place));
        const std::string before = flow.currentStatusXMLString();
        flow.beginTrial();
        flow.trial()->put(descriptor(id));
        EXPECT_TRUE(at(place).active);
        EXPECT_EQ(flow.currentStatusXMLString(), before);
        flow.trial()->bringBack();
        EXPECT_EQ(flow.currentStatusXMLString(), before);

        flow.trial()->put(descriptor(id));
        SoundFlowController::toggleFx(at(1 - place));  // by a foot switch
        const std::string switched = flow.currentStatusXMLString();
        EXPECT_NE(switched, before);
        flow.trial()->bringBack();
        EXPECT_EQ(flow.currentStatusXMLString(), switched);
        flow.endTrial();
    }
}

TEST_F(FxTrialTest, anEffectSoundsTheSameWhateverWasTriedBefore) {
    model.Fxs().Insert(3, descriptor("Fuzz").CreateFx());
    at(2).SetParameter(2, 0.55f);  // -12 dB
    for (const bool hasCabinet : {true, false}) {
        SoundFlowController::switchFx(at(2), hasCabinet);
        const XmlDocument before = flow.currentPreset();
        const auto kept = [&](int place, const std::vector<const char*>& tried) {
            EXPECT_TRUE(flow.loadPresetFromDocument(before));
            flow.selectFx(&at(place));
            flow.beginTrial();
            for (const char* id : tried) flow.trial()->put(descriptor(id));
            flow.endTrial();
            return flow.currentPreset().text();
        };
        for (const int place : {2, 3}) {
            const std::string atOnce = kept(place, {"Noisegate"});
            EXPECT_EQ(kept(place, {"Fuzz", "olvex.cab2", "Noisegate"}), atOnce) << place;
        }
        EXPECT_EQ(kept(1, {"Ulvo2.TwinYsk", "Twin", "JCM800"}), kept(1, {"JCM800"}));
        EXPECT_TRUE(flow.loadPresetFromDocument(before));
    }
}

TEST_F(FxTrialTest, amplifierAndCabinetFindTogetherAgain) {
    at(2).ActivateFx();
    flow.selectFx(&at(2));
    const std::string before = flow.currentStatusXMLString();
    flow.beginTrial();
    flow.trial()->put(descriptor("Fuzz"));
    EXPECT_NE(at(1).Trim(), 1.0f) << "heard without a cabinet";
    EXPECT_EQ(flow.currentStatusXMLString(), before);
    flow.trial()->bringBack();
    EXPECT_EQ(flow.currentStatusXMLString(), before);

    flow.selectFx(&at(1));
    flow.beginTrial();
    flow.trial()->put(descriptor("Twin"));
    EXPECT_FALSE(at(2).active);
    flow.exchangeFx(2, 0);
    flow.trial()->bringBack();
    EXPECT_EQ(at(0).GetName(), "olvex.cab2");
    EXPECT_TRUE(at(0).active);
}

TEST_F(FxTrialTest, whatStaysWithoutAChoiceReplacesTheSound) {
    const QSignalSpy replaced(&flow, &SoundFlowController::replaced);
    const std::function<void()> kEnds[] = {[&] { flow.leaveTrial(); },
                                           [&] {
                                               flow.selectFx(&at(0));
                                               flow.beginTrial();
                                           }};
    for (const char* id : {"Ulvo2.EvhOrrel", "Twin"}) {
        for (const auto& end : kEnds) {
            const auto before = replaced.count();
            flow.selectFx(&at(1));
            flow.beginTrial();
            const bool isOther = at(1).GetName() != id;
            flow.trial()->put(descriptor(id));
            end();
            EXPECT_EQ(replaced.count() - before, isOther);
            EXPECT_EQ(at(1).GetName(), id);
            flow.endTrial();
        }
    }
}

TEST_F(FxTrialTest, aPlaceThatAFootSwitchesOffStaysOff) {
    const struct {
        bool wasOn;
        std::vector<const char*> tried;
        int presses;
        bool isOn;
    } kCases[] = {
        {true, {"Fuzz"}, 1, false},
        {true, {"Fuzz"}, 2, true},
        {true, {"Fuzz", "Noisegate"}, 1, false},
        {true, {}, 1, false},
        {false, {"Fuzz"}, 1, false},
        {false, {"Fuzz"}, 2, false},
        {false, {}, 1, true},
    };
    for (const auto& [wasOn, tried, presses, isOn] : kCases) {
        SCOPED_TRACE(testing::Message() << wasOn << tried.size() << presses);
        SoundFlowController::switchFx(at(0), wasOn);
        flow.selectFx(&at(0));
        flow.beginTrial();
        for (const char* id : tried) flow.trial()->put(descriptor(id));
        for (int i = 0; i < presses; ++i) SoundFlowController::toggleFx(at(0));
        const std::string kept = flow.currentStatusXMLString();
        flow.trial()->bringBack();
        EXPECT_EQ(at(0).GetName(), "Noisegate");
        EXPECT_EQ(at(0).active, isOn);
        EXPECT_EQ(flow.currentStatusXMLString(), kept) << "also after a restart";
        flow.endTrial();
    }
}

TEST_F(FxTrialTest, aFootSwitchForAKindOfEffectMeansTheOneThatStoodThere) {
    for (const auto& [first, tried, isOff] : {std::tuple{"olvex.cab2", "Ulvo2.CryWah", false},
                                              {"Ulvo2.CryWah", "Fuzz", true},
                                              {"Fuzz", "Ulvo2.CryWah", false}}) {
        SCOPED_TRACE(first);
        flow.replaceFx(2, descriptor(first), true);
        flow.selectFx(&at(2));
        flow.beginTrial();
        flow.trial()->put(descriptor(tried));
        EventManager::sharedInstance().fireEventDescriptor("SigPath.ToggleFx.FILT");
        EXPECT_EQ(at(2).active, !isOff);
        flow.trial()->bringBack();
        EXPECT_EQ(at(2).active, !isOff);
        flow.endTrial();
    }
}

TEST_F(FxTrialTest, aCabinetInThePlaceOfAnotherEffectChangesNothingForGood) {
    flow.exchangeFx(0, 1);
    for (const char* amp : {"Ulvo2.EvhOrrel", "Twin"}) {
        SCOPED_TRACE(amp);
        flow.selectFx(&at(0));
        flow.pickWithDescriptor(descriptor(amp));
        at(1).ActivateFx();
        flow.selectFx(&at(1));
        const std::string before = flow.currentStatusXMLString();
        flow.beginTrial();
        flow.trial()->put(descriptor("olvex.cab2"));
        EXPECT_EQ(flow.currentStatusXMLString(), before);
        flow.trial()->bringBack();
        EXPECT_EQ(flow.currentStatusXMLString(), before);
        flow.endTrial();
    }
}

/// For other rolls of the dice: --gtest_shuffle --gtest_repeat=100
TEST_F(FxTrialTest, whatAFootDoesMeanwhileCountsAsWithoutTheTrial) {
    std::mt19937 dice{unsigned(testing::UnitTest::GetInstance()->random_seed())};
    const auto any = [&](int count) { return int(dice() % unsigned(count)); };
    constexpr const char* kIds[] = {"Ulvo2.EvhOrrel", "Twin", "olvex.cab2", "Fuzz", "Noisegate"};
    model.Fxs().Insert(3, descriptor("Fuzz").CreateFx());
    for (int round = 0; round < 50 && !HasFailure(); ++round) {
        std::string done;
        for (const int place : {0, 1, 2, 3}) {
            flow.replaceFx(place, descriptor(kIds[place == 1 ? any(2) : 2 + any(3)]), any(2));
            done += at(place).GetName() + (at(place).active ? " on, " : " off, ");
        }
        const int tried = any(4);
        flow.selectFx(&at(tried));
        const XmlDocument before = flow.currentPreset();
        std::vector<std::function<void()>> steps;
        flow.beginTrial();
        for (int i = 0; i < 8; ++i) {
            const int place = any(4), other = any(4);
            const bool isAmpTried = isAmp(*flow.selectedFx()->GetDescriptor());
            const char* const id = kIds[isAmpTried ? any(2) : 2 + any(3)];
            const bool wasOn = at(place).active;
            switch (any(5)) {
                case 0:
                    flow.exchangeFx(place, other);
                    steps.emplace_back([=, this] { flow.exchangeFx(place, other); });
                    done += "exchange " + std::to_string(place) + std::to_string(other) + ", ";
                    break;
                case 1:
                case 2:
                    flow.trial()->put(descriptor(id));
                    done += std::string("try ") + id + ", ";
                    break;
                default:
                    SoundFlowController::toggleFx(at(place));
                    if (at(place).active == wasOn) break;  // a cabinet that is built into the amp
                    steps.emplace_back([=, this, on = flow.chosen(at(place)).now.isOn] {
                        flow.switchFx(at(place), &at(place) == flow.selectedFx() ? on : !wasOn);
                    });
                    done += "switch " + std::to_string(place) + ", ";
            }
        }
        SCOPED_TRACE(testing::Message() << done << "in place " << tried);
        const std::string kept = flow.currentStatusXMLString();
        flow.trial()->bringBack();
        const std::string broughtBack = flow.currentStatusXMLString();
        flow.endTrial();
        EXPECT_EQ(broughtBack, kept) << "also after a restart";
        ASSERT_TRUE(flow.loadPresetFromDocument(before));
        for (const auto& step : steps) step();
        EXPECT_EQ(flow.currentStatusXMLString(), broughtBack);
    }
}
