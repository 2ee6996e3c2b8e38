/*
 * Plays through the stage screen and the screens for pedals, switches and docks as a player would.
 * Input comes as taps on texts, as fired events or as posted MIDI messages, and takes the
 * program's own way to the presets, the tuner or the effect chain. The fixture starts with the
 * first factory preset sounding, so numbers such as 1 or 5 count from there. Where something
 * appears or goes later, the tests wait for it before the next step.
 */
#include "screens/live/StageTest.h"
#include "core/events/PlayerNews.h"

namespace {

// Posts what a received control change looks like, so no MIDI port is needed. Channel and control
// go in as they are given.
void sendControl(int channel, int control, int value) {
    postNotification(
        {kMidiReceived, "",
         jsonObject(
             {{"type", "CC"}, {"channel", channel}, {"control", control}, {"value", value}})});
}

TEST_F(StageTest, aPressActsAtOnceAndHoldingItLongAssigns) {
    controller.content.switchToId(kLiveScreen);
    fire("LiveViewBtn.4");
    EXPECT_TRUE(shows("Page 2"));
    tap("C");
    EXPECT_TRUE(shows("2C"));

    const QPoint button = placeOf("B");
    scene->press(button);
    // Checked while the finger is still down: B on the second page is preset 5, as a page holds
    // four and counting starts at 0.
    EXPECT_EQ(controller.presets->sounding(), 5);
    ASSERT_TRUE(QTest::qWaitFor([&] { return shows("Controls"); }));
    scene->release(button);
    // The release ends the long press and must not act on the page that opened under the finger.
    EXPECT_FALSE(shows("Stage buttons"));
    // The first tap picks the action for the button, so the preset stays at 5. The second meets
    // the button, which now carries that name, and moves on to 6.
    tap("Next preset");
    EXPECT_EQ(controller.presets->sounding(), 5);
    tap("Next preset");
    EXPECT_EQ(controller.presets->sounding(), 6);

    controller.content.goBack();
    for (const char* event : {"screen LiveView", "LiveView_ChangePage", "LiveView_SwitchPreset",
                              "LiveView_ClickLiveButton"}) {
        EXPECT_GT(std::ranges::count(events(), event), 0) << event;
    }
}

TEST_F(StageTest, theHeadTellsThePageThatTheLettersMean) {
    controller.content.switchToId(kLiveScreen);
    EXPECT_TRUE(shows("1A"));
    // Preset 5 is 2B, the place that is tapped below.
    controller.presets->remove({controller.presets->at(5)});
    controller.presets->showPage(1);
    tap("B");
    EXPECT_TRUE(shows("2B is empty"));
    // Takes the message away, so that the head can show its usual text again.
    PlayerNews::sharedInstance().next();
    // Preset 0 still sounds, but the letters now mean the second page, and the head has to say so.
    // Back on the first page "1A" tells enough.
    EXPECT_TRUE(shows("Page 2"));
    EXPECT_EQ(controller.presets->sounding(), 0);
    controller.presets->showPage(0);
    EXPECT_TRUE(shows("1A"));
    EXPECT_FALSE(shows("Page 1"));
}

TEST_F(StageTest, theHeadTellsOfAHeldInterfaceAndKeepsRoomForNews) {
    audio->plugIn(
        {{"usb", "Guitar Link", false, {.place = GuitarPlace::Interface}}, {"fake", "Fake card"}});
    // The interface is held by someone else, so the sound goes through the other card and the head
    // says that it is the wrong one.
    audio->take("usb");
    audio->otherProgram = true;
    controller.content.switchToId(kLiveScreen);
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("Wrong card, Drum machine"); }));
    const std::string why = "Guitar Link waits while other programs are connected to Voxari.";
    EXPECT_EQ(PlayerNews::sharedInstance().line(), why);
    PlayerNews::sharedInstance().next();
    tellPlayer("Two amplifiers are new.");
    // The sign for the wrong card stays in the head, and the news must still get more than 200
    // pixels beside it.
    EXPECT_GT(itemWith("Two amplifiers are new.")->width(), 200);
    PlayerNews::sharedInstance().next();
    const QString hope =
        QString::fromStdString(why) + " Voxari plays through it as soon as it can.";
    for (const bool isServersChoice : {false, true}) {
        audio->choosesCard = isServersChoice;
        tap("Wrong card, Drum machine");
        EXPECT_TRUE(shows(hope));
        // For two bools this means that the advice is shown exactly when the choice isn't the
        // server's: the player can't follow it otherwise.
        EXPECT_NE(shows(hope + " To stay with Fake card, choose it in"), isServersChoice);
        tap("Got it");
    }
}

TEST_F(StageTest, theMessageThatThereIsNoSoundComesOnce) {
    const auto saysWhy = [this](const char* reason) {
        return QTest::qWaitFor([&] { return controller.engine.audioIO().trouble() == reason; });
    };
    ASSERT_TRUE(QTest::qWaitFor([this] { return controller.engine.audioIO().isPlaying(); }));
    audio->plugIn({});
    audio->alive = false;
    // The reason is awaited before the dialog, so a failure tells whether the engine or the screen
    // was at fault.
    ASSERT_TRUE(saysWhy("There is no sound card."));
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("Audio Session Failure"); }));
    tap("Got it");
    audio->plugIn({{"usb", "Guitar Link"}});
    audio->take("usb");
    // A new reason has arrived by now, so the half second without a second dialog really tests
    // that the message isn't repeated.
    ASSERT_TRUE(saysWhy("Guitar Link: It is busy."));
    EXPECT_FALSE(QTest::qWaitFor([this] { return shows("Got it"); }, 500));
}

TEST_F(StageTest, leavingEndsTheTunerAndKeepsTheMute) {
    controller.content.switchToId(kLiveScreen);
    tap("Mute");
    fire("Tuner.Toggle");
    EXPECT_TRUE(controller.engine.mainModel().IsOutputMuted());
    EXPECT_TRUE(controller.practice->tuner.active);
    controller.content.switchToId(kSongScreen);
    // Leaving the stage stops the tuner, while the mute is kept and can be ended from the other
    // screen by its "Muted" sign.
    EXPECT_FALSE(controller.practice->tuner.active);
    EXPECT_TRUE(controller.engine.mainModel().IsOutputMuted());
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("Muted"); }));
    tap("Muted");
    tap("Unmute");
    EXPECT_FALSE(controller.engine.mainModel().IsOutputMuted());

    controller.content.switchToId(kLiveScreen);
    // Looks for any visible item with the look "rec"; before "Mute" is tapped there must be none,
    // or the last check would fail.
    const auto isKeyLit = [this] { return find(*scene->view().contentItem(), "look", "rec"); };
    tap("Mute");
    EXPECT_TRUE(isKeyLit());
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("Muted"); }));
    // Unmuted by the sign and not by the key, which has to go dark all the same.
    tap("Muted");
    tap("Unmute");
    EXPECT_FALSE(isKeyLit());
}

TEST_F(StageTest, theLoopersButtonTellsWhenItStillWaits) {
    accessories().liveView.scene.assignEventDescriptor("Sampler.ToggleRecord", "LiveViewBtn.9");
    controller.content.switchToId(kLiveScreen);
    // While the looper waits, "Ready" stands in the place of the button's usual text. A second
    // toggle calls the waiting off.
    const auto waits = [this] { return shows("Ready") && !shows("Looper record"); };
    EXPECT_FALSE(waits());
    fire("Sampler.ToggleRecord");
    EXPECT_TRUE(waits());
    fire("Sampler.ToggleRecord");
    EXPECT_FALSE(waits());
}

TEST_F(StageTest, aPitchPedalIsMovedByEachOfItsEvents) {
    const auto preset = XmlDocument::parse(
        R"(<VoxariPreset><Fxs><Fx descriptor="Ulvo2.DigitechWhammy"/></Fxs></VoxariPreset>)");
    ASSERT_TRUE(controller.chain->loadPresetFromDocument(*preset));
    CFx* const fx = controller.engine.chain().Fxs().At(0);
    controller.chain->selectFx(fx);
    constexpr int kTreadle = 2;
    float value = 0.0f;
    for (const char* descriptor :
         {"SigPath.Whammy.Volume", "SigPath.FxParam.PitchPedal", "SigPath.SetFxParameter"}) {
        // Goes through 0.25, 0.5 and 0.75, which a float holds exactly. As the value differs each
        // time, an event that does nothing can't pass by what the one before it set.
        value += 0.25f;
        EventManager::sharedInstance().fireEventDescriptor(
            descriptor,
            jsonObject({{"FxId", fx->GetName()}, {"ParamId", kTreadle}, {"value", value}}));
        EXPECT_EQ(fx->GetParameter(kTreadle), value) << descriptor;
    }
}

TEST_F(StageTest, aControllerIsLearnedMovedAndRemoved) {
    accessories().midi.setAssignments({});
    controller.settings["Midi.ControlAssignment"].tapped();
    tap("MIDI control is off");
    tap("Add New Control Assignment...");
    EXPECT_FALSE(shows("NONE"));
    tap("Presets");
    tap("Next preset");
    sendControl(0, 20, 127);  // nobody listens yet
    sendControl(0, 4, 60);
    tap("MIDI Learn");
    // The values stay between 59 and 62, so this counts as noise and not as a choice, as do the 64
    // and 65 of the other pedal.
    for (const int value : {61, 61, 60, 62, 62, 59}) sendControl(0, 4, value);  // a pedal at rest
    sendControl(0, 5, 64);                                                      // and a shaken one
    sendControl(0, 5, 65);
    sendControl(0, 21, 127);
    // The press that teaches the control isn't carried out; the same press again moves to the next
    // preset.
    EXPECT_EQ(controller.presets->sounding(), 0);
    sendControl(0, 21, 127);
    EXPECT_EQ(controller.presets->sounding(), 1);

    EXPECT_TRUE(shows("CC 21 detected"));
    // The next round starts once the notice is gone, so that it can't be taken for the new one.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !shows("CC 21 detected"); }));
    tap("CC 21");
    tap("MIDI Learn");
    sendControl(0, 21, 127);
    EXPECT_EQ(controller.presets->sounding(), 1) << "what is learned does its old job";
    ASSERT_TRUE(QTest::qWaitFor([&] { return !shows("CC 21 detected"); }));
    tap("CC 21");
    tap("MIDI Learn");
    // Single steps, as with the pedal at rest, but in one direction: from 60 to 69 they add up,
    // and that is what has to be noticed.
    for (int value = 60; value < 70; ++value) sendControl(0, 4, value);  // the pedal, moved slowly
    EXPECT_EQ(accessories().midi.assignments().at(0).ccNum, 4);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !shows("CC 4 detected"); }));
    tap("CC 4");
    // A number can also be picked by hand, without a message from the control.
    tap("CC 3");
    EXPECT_EQ(accessories().midi.assignments().at(0).ccNum, 3);
    tap("Remove");
    EXPECT_TRUE(accessories().midi.assignments().empty());
}

TEST_F(StageTest, theSwitchesOnTheScreenWorkInTheChosenScene) {
    controller.control->screenWanted.call("Stompbox");
    tap("Scene 3");
    tap("NONE");
    // This list of actions leaves out the pedals.
    EXPECT_FALSE(shows("Pedals"));
    tap("Presets");
    tap("Next preset");
    const QPoint first = placeOf("Switch 1: CC 80");
    // Across from the switch's label and down from the action's name. The point is kept because
    // the text there belongs to this scene.
    const QPoint assigned{first.x(), placeOf("Next preset").y()};
    scene->tap(assigned);
    EXPECT_EQ(controller.presets->sounding(), 1);
    // Scenes are stored from 0, so "Scene 3" is 2.
    EXPECT_EQ(settingOf("Accessory.Stompbox.SceneIndex", 0), 2);
    tap("Scene 1");
    scene->tap(assigned);
    // In another scene the same switch has no such action, so the preset stays.
    EXPECT_EQ(controller.presets->sounding(), 1);
}

TEST_F(StageTest, theDockSaysWhenItIsShutOutAndFiresOnItsChannel) {
    accessories().ampDock.chooseScene(0);
    controller.control->screenWanted.call("AmpDock");
    EXPECT_GT(placeOf("The dock is not heard").y(), placeOf("Back").y() + 24);  // not scrolled away
    AppPreference::setStringValue("16", "Midi.channelSetting");
    // Storing the channel isn't enough; the announcement lets the open screen drop its warning.
    AppPreference::announce("Midi.channelSetting");
    EXPECT_FALSE(shows("The dock is not heard"));
    // Three of the five count: 127 on channel 1. The 0 is a release and channel 0 isn't the
    // dock's, so the preset goes from 0 to 3. The last two show that presses count without a
    // release between them.
    for (const auto& [channel, value] : {std::pair{1, 127}, {1, 0}, {0, 127}, {1, 127}, {1, 127}})
        sendControl(channel, 47, value);
    EXPECT_EQ(controller.presets->sounding(), 3);
    for (const char* knob : {"44", "45"}) {
        sendControl(1, std::atoi(knob), 64);
        // Both sides divide as floats, so they can be compared exactly: 64 / 127 is about 0.504.
        EXPECT_EQ(accessories().ampDock.level(knob), 64 / 127.0f) << knob;
    }
    tap("Back");
    EXPECT_FALSE(shows("Amp dock"));
}

}  // namespace
