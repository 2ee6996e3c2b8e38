/*
 * Works the program from outside, through MIDI, a page turner, the unit, pedals and the watch, and
 * checks presets, chain and screen. Events and notifications go through shared objects to a
 * started MainController with fake audio, and ask() plays the part of the watch. Later tests deal
 * with pedals: a foot's position may carry over to the next preset but must never be saved as an
 * edit. Preferences outlive a controller, so tests that enable MIDI disable it again.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>
#include <QWindow>

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "app/presets/PresetController.h"
#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "effects/registry.h"
#include "support/TempHome.h"

class ExternalControlTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(controller.start());
        controller.chain->restoreStatus();
        controller.presets->setBank("Factory", controller.presets->tab());
    }

    /// The fields of the watch's reply, or null.
    Json::Value ask(const char* kind, const std::string& group, const std::string& id,
                    const Json::Value& fields = {}) {
        // Stays null unless the reply comes before the call returns, which is how a test sees that
        // a request was not answered.
        Json::Value answer;
        watchCommands(controller)
            .handleIncomingRequest({kind, "GROUP_" + group, "WATCH_CMDID_" + id, fields},
                                   [&](const auto& reply) { answer = reply.fields; });
        return answer;
    }

    EventManager& events = EventManager::sharedInstance();
    MainController controller{std::make_shared<FakeAudio>()};
};

TEST_F(ExternalControlTest, whatIsAnnouncedAgreesWithTheChainAndCabinetsStayOn) {
    std::map<std::string, bool> lights;
    std::vector<Registration> following;
    for (const std::string category : {"FILT", "STOMP", "MOD", "DLY", "RVB"}) {
        const std::string name = "SigPath.ToggleFx." + category;
        // The lights change only when something is announced, so a change that was not announced
        // shows up as a difference from the event's own value.
        lights[name] = false;
        // The callbacks write into lights. The registrations are declared after it and so are
        // destroyed before it.
        following.push_back(events.registerCallbackHandler(
            [&lights, name](const Json::Value& on) { lights[name] = on.asBool(); }, name));
    }
    const auto cabinetsOn = [&] {
        // An effect without an entry in the registry doesn't count as a cabinet.
        return std::ranges::count_if(controller.engine.chain().Fxs().items(), [](auto* fx) {
            const EffectEntry* entry = findEffect(fx->GetName());
            return entry && entry->cabinet == CabinetRole::Is && fx->active;
        });
    };
    const auto check = [&] {
        // Gives the event loop a turn before the lights are compared.
        QTest::qWait(1);
        for (const auto& [name, on] : lights)
            EXPECT_EQ(events.valueForEventDescriptor(name), on) << name;
    };
    for (int slot = 0; slot < 32; ++slot) {
        controller.presets->play(slot);
        ASSERT_EQ(controller.presets->sounding(), slot);
        check();
        const auto before = cabinetsOn();
        // Switching this category must leave the number of cabinets that are on as it was, in each
        // of the 32 presets.
        events.fireEventDescriptor("SigPath.ToggleFx.FILT");
        EXPECT_EQ(cabinetsOn(), before);
        check();
    }
}

TEST_F(ExternalControlTest, aPageTurnerStepsOnceAlsoWhenHeld) {
    controller.control->accessories.airTurn.scene.assignEventDescriptor("Preset.NextPreset", "3");
    controller.presets->play(0);
    QWindow window;
    // With the preference on, the first press leads from slot 0 to 1 and the two repeats do
    // nothing. With it off no press counts, so the slot is still 1 after the second round.
    for (const bool isOn : {true, false}) {
        AppPreference::setBoolValue(isOn, "Main.AirTurnEnable");
        for (const bool repeats : {false, true, true}) {
            QKeyEvent key(QEvent::KeyPress, Qt::Key_PageDown, {}, {}, repeats);
            QCoreApplication::sendEvent(&window, &key);
        }
        EXPECT_EQ(controller.presets->sounding(), 1);
    }
}

TEST_F(ExternalControlTest, anySwitchOpensTheTunerAndClosesItAgain) {
    constexpr char kTuner[] = "Tuner.Toggle";
    AccessoryManager& all = controller.control->accessories;
    // Two controls for the same event: 20 is used as a switch that sends 0 when let go, and 21 as
    // one that never does.
    all.midi.setAssignments({{20, kTuner}, {21, kTuner}});
    all.airTurn.scene.assignEventDescriptor(kTuner, "1");
    all.stompbox.scene.assignEventDescriptor(kTuner, "Btn.0");
    AppPreference::setBoolValue(true, "Midi.Enabled");
    const auto send = [](int control, int value) {
        postNotification({kMidiReceived, "",
                          jsonObject({{"type", "CC"}, {"control", control}, {"value", value}})});
    };
    const auto& unit = controller.control->midi.unitControlChanged;
    controller.content.switchToId(kChainScreen);
    // Letting go must not close what the press opened, and a switch that sends no 0 must still
    // work at each 127. Only the watch uses the argument, because it sends the state it wants
    // while the others just toggle.
    const std::pair<const char*, std::function<void(bool)>> kSwitches[] = {
        {"momentary", [&](bool) { send(20, 127), send(20, 0); }},
        {"momentary without 0", [&](bool) { send(21, 127); }},
        {"page turner", [&](bool) { all.airTurn.tap("1"); }},
        {"unit", [&](bool) { unit.call(80, 127), unit.call(80, 0); }},
        {"unit without 0", [&](bool) { unit.call(80, 127); }},
        {"watch",
         [&](bool on) {
             ask("QKBoolGeneralCmd", "TUNER", "SET_ACTIVATE_STATUS",
                 jsonObject({{"kGeneralBOOL", on}}));
         }},
    };
    for (const auto& [kind, press] : kSwitches) {
        // Four presses open and close twice and end on the chain screen, where the next kind of
        // switch has to begin.
        for (const bool opens : {true, false, true, false}) {
            press(opens);
            EXPECT_EQ(controller.content.current().id, opens ? kTunerScreen : kChainScreen) << kind;
        }
    }
    AppPreference::setBoolValue(false, "Midi.Enabled");
}

TEST_F(ExternalControlTest, theWatchChoosesPresetsOnlyFromBanksAndStaysInRange) {
    ask("QKUniversalCmd", "PRESET", "SELECT_PRESET_IN_BANK",
        jsonObject({{"kGeneralInt", 9}, {"kGeneralString", "Factory"}}));
    // A bank name that contains a path is refused, though it would lead back to the same folder;
    // slot 9 keeps sounding and not 2.
    ask("QKUniversalCmd", "PRESET", "SELECT_PRESET_IN_BANK",
        jsonObject({{"kGeneralInt", 2}, {"kGeneralString", "Factory/../Factory"}}));
    EXPECT_EQ(controller.presets->sounding(), 9);
    EXPECT_EQ(ask("QKStringCommand", "PRESET", "GET_PRESETS_OF_BANK",
                  jsonObject({{"stringValue", ".."}}))["array"]
                  .size(),
              32u);
    // Far beyond the range: the speed is held at 2.0 and the reply tells that value, while the
    // tempo request gets no reply at all.
    const Json::Value huge = jsonObject({{"kGeneralFloat", 1e6}});
    EXPECT_EQ(ask("QKFloatGeneralCmd", "VRILLPLAYER", "SET_VRILLSPEEDUP", huge)["kGeneralFloat"],
              2.0);
    EXPECT_TRUE(ask("QKFloatGeneralCmd", "VRILLPLAYER", "SETBPM", huge).isNull());
}

TEST_F(ExternalControlTest, thePedalsGoOnFromThePresetThatTheWatchChose) {
    PresetController& presets = *controller.presets;
    presets.play(0);
    // Shows another of the four tabs, wrapping after the last, so the pedals must follow the
    // watch's choice and not the tab that was open.
    presets.showTab((presets.tab() + 1) % 4);
    ask("QKUniversalCmd", "PRESET", "SELECT_PRESET_IN_BANK",
        jsonObject({{"kGeneralInt", 9}, {"kGeneralString", "Factory"}}));
    // With four presets to a page, slot 9 is on page 9 / 4 = 2.
    EXPECT_EQ(presets.page(), 2);
    events.fireEventDescriptor("Preset.NextPreset");
    EXPECT_EQ(presets.sounding(), 10);
}

TEST_F(ExternalControlTest, aBurstOfProgramChangesLoadsOnlyWhatStays) {
    PresetController& presets = *controller.presets;
    AppPreference::setBoolValue(true, "Midi.Enabled");
    struct Case {
        std::vector<int> programs;
        int sounding, loads;
    };
    // Four different programs in a row load just the last. Program 40 is beyond the 32 slots, so 2
    // must not be skipped for its sake. Going back and forth between 5 and 0 ends in a single load
    // of 5.
    for (const auto& [programs, sounding, loads] :
         {Case{{1, 2, 3, 4}, 4, 1}, {{1, 2, 40}, 2, 1}, {{5, 0, 5, 0, 5}, 5, 1}}) {
        // Comes before the spy is made, so that this load isn't counted.
        presets.play(0);
        const QSignalSpy loaded(controller.chain.get(), &SoundFlowController::presetLoaded);
        for (std::size_t i = 0; i < programs.size(); ++i) {
            Json::Value message = jsonObject({{"type", "PC"}, {"value", programs[i]}});
            // Tells which program is already waiting behind this one; the last message has none,
            // so it is the one that stays.
            if (i + 1 < programs.size()) message["next"] = programs[i + 1];
            postNotification({kMidiReceived, "", message});
        }
        EXPECT_EQ(presets.sounding(), sounding);
        EXPECT_EQ(loaded.count(), loads);
    }
    AppPreference::setBoolValue(false, "Midi.Enabled");
}

TEST_F(ExternalControlTest, eachPedalMovesItsOwnKindWithoutAWindow) {
    const auto preset = XmlDocument::parse(R"(<VoxariPreset><Fxs><Fx descriptor="CryWah"/>
        <Fx descriptor="Ulvo2.Volume"/></Fxs></VoxariPreset>)");
    ASSERT_TRUE(controller.chain->loadPresetFromDocument(*preset));
    CFxs& fxs = controller.engine.chain().Fxs();
    // Opens the wah's panel, on which the second step depends.
    controller.chain->selectFx(fxs.At(0));
    struct Step {
        const char* descriptor;
        Json::Value value;
        float wah, volume;
    };
    // The steps build on each other, so each also expects what the earlier ones left. A pedal
    // without its effect in the chain and an event without a value move nothing, and 7 is held at
    // 1.0.
    for (const auto& [descriptor, value, wah, volume] :
         {Step{"SigPath.Wah.Volume", 0.5, 0.5f, 1.0f},
          {"SigPath.VolumePedal.Volume", 0.25, 0.5f, 1.0f},  // its panel is closed
          {"SigPath.FxParam.VolumePedal", 0.25, 0.5f, 0.25f},
          {"SigPath.FxParam.PitchPedal", 0.75, 0.5f, 0.25f},
          {"SigPath.Wah.Volume", {}, 0.5f, 0.25f},
          {"SigPath.FxParam.Wah", 7, 1.0f, 0.25f}}) {
        events.fireEventDescriptor(descriptor, jsonObject({{"value", value}}));
        EXPECT_EQ(fxs.At(0)->GetParameter(0), wah) << descriptor;
        EXPECT_EQ(fxs.At(1)->GetParameter(0), volume) << descriptor;
    }
}

TEST_F(ExternalControlTest, theNextPresetBeginsWhereTheFootStands) {
    const auto preset = XmlDocument::parse(R"(<VoxariPreset><Fxs><Fx descriptor="Ulvo2.Volume">
        <Parameters><Parameter index="0" value="0.75"/></Parameters></Fx></Fxs></VoxariPreset>)");
    // The preset counts as playing even when the volume starts at the foot's position instead of
    // the 0.75 written in it.
    const auto load = [&] {
        EXPECT_TRUE(controller.chain->loadPresetFromDocument(*preset));
        EXPECT_TRUE(controller.chain->isPlaying(*preset)) << "a foot edits nothing";
        return controller.engine.chain().Fxs().At(0)->GetParameter(0);
    };
    EXPECT_EQ(load(), 0.75f);
    events.fireEventDescriptor("SigPath.VolumePedal.Volume", jsonObject({{"value", 0.0}}));
    EXPECT_TRUE(controller.chain->isPlaying(*preset));
    EXPECT_EQ(load(), 0.75f) << "another panel may be open, where that pedal can't raise it";
    // This pedal reaches the volume whichever panel is open, so the next preset may begin at the
    // foot's 0.0.
    events.fireEventDescriptor("SigPath.FxParam.VolumePedal", jsonObject({{"value", 0.0}}));
    EXPECT_EQ(load(), 0.0f);
    // Now the value no longer comes from the foot, and the next load takes the preset's own 0.75
    // again.
    controller.engine.chain().Fxs().At(0)->SetParameter(0, 0.5f);  // by a finger on the screen
    EXPECT_EQ(load(), 0.75f);
}

TEST_F(ExternalControlTest, aSoundIsKeptAsItWasBeforeTheFootCameDown) {
    const auto preset = XmlDocument::parse(R"(<VoxariPreset><Fxs><Fx descriptor="Ulvo2.Volume">
        <Parameters><Parameter index="0" value="0.75"/></Parameters></Fx></Fxs></VoxariPreset>)");
    SoundFlowController& flow = *controller.chain;
    PresetController& presets = *controller.presets;
    // Each way ends with the chain loaded again from what was kept. The second takes the sound
    // before another preset is played and hands it to save(), which would otherwise keep what is
    // playing by then.
    const std::pair<const char*, std::function<void()>> kWays[] = {
        {"saved", [&] { presets.save(presets.at(0), "Swell", {}), presets.play(0); }},
        {"from the form, after a foot switch",
         [&] {
             const XmlDocument earlier = flow.currentPreset();
             presets.play(1);
             presets.save(presets.at(0), "Swell", {}, &earlier), presets.play(0);
         }},
        {"at the next start", [&] { flow.saveStatus(), flow.restoreStatus(); }},
        {"brought back", [&] { presets.play(1), PlayerNews::sharedInstance().takeBack(); }},
    };
    for (const char* pedal : {"SigPath.FxParam.VolumePedal", "SigPath.VolumePedal.Volume"}) {
        for (const auto& [way, keep] : kWays) {
            SCOPED_TRACE(testing::Message() << pedal << ", " << way);
            ASSERT_TRUE(flow.loadPresetFromDocument(*preset));
            CFx& volume = *controller.engine.chain().Fxs().At(0);
            volume.SetParameter(0, 0.5f);  // on the screen
            // Two positions, because the second must not take the first one's 0.25 for the sound
            // to keep.
            for (const double foot : {0.25, 0.0}) {
                events.fireEventDescriptor(pedal, jsonObject({{"value", foot}}));
            }
            ASSERT_EQ(volume.GetParameter(0), 0.0f);
            // Otherwise the chain that comes back could begin at the foot's 0.0, as in the test
            // above, and hide the value that was kept.
            controller.engine.chain().treadles.Forget();
            keep();
            EXPECT_EQ(controller.engine.chain().Fxs().At(0)->GetParameter(0), 0.5f);
        }
    }
}
