/*
 * Tries MIDI input and the unit's lights on a JACK server that each test starts for itself and can
 * stop, restart or hang. JackControllers are the equipment: they come when constructed and leave
 * at the end of their scope. Messages sent before midi.open() wait in the controller until its
 * port is wired, which lets a test decide what arrives together.
 */
#include <gtest/gtest.h>

#include "audio/JackServer.h"
#include "control/JackController.h"
#include "control/accessories/StompboxAccessory.h"
#include "control/awaitMidi.h"
#include "core/AppPreference.h"
#include "core/threads/deviceThreads.h"
#include "support/TempHome.h"

// The server orders the clients that share a port's buffer, where the sanitizer can't see it.
extern "C" const char* __tsan_default_suppressions() { return "race:jack_midi_event_write"; }

TEST(JackMidi, eachPressArrivesOnceWhateverComesAndGoes) {
    JackServer server(48000, 256);
    MidiManager midi;
    std::vector<int> values;
    const auto hearing = observeNotification(
        kMidiReceived, [&](const auto& news) { values.push_back(news.info["value"].asInt()); });
    // Values count up from 1, so the press with value 3 is done when three have been heard. The
    // controller is only borrowed: a temporary closes after the call, while early stays open
    // despite std::move.
    const auto press = [&](JackController&& controller, uint8_t value) {
        controller.send(7, value);
        EXPECT_TRUE(await(midi, [&] { return values.size() >= value; }));
    };
    {
        JackController early("early");
        midi.open();
        press(std::move(early), 1);
        press(JackController("late"), 2);
        press(JackController("late"), 3);
        press(std::move(early), 4);
        // Early is still open here, so its port has to vanish along with the server.
        server.stop();
        EXPECT_TRUE(await(midi, [&] { return midi.ports().sources.empty(); }));
    }
    // Nobody calls open() again; the manager must find the new server by itself.
    server.start();
    press(JackController("early"), 5);
    EXPECT_EQ(values, (std::vector{1, 2, 3, 4, 5}));
}

TEST(JackMidi, theUnitGetsItsLightsAndIsReleasedWhenItLeaves) {
    JackServer server(48000, 256);
    AppPreference::setStringValue("unit:out", kUnitSourceSetting);
    AppPreference::setStringValue("unit:in", kUnitLightsSetting);
    MidiManager midi;
    StompboxAccessory box(midi);
    box.scene.assignEventDescriptor("Preset.NextPreset", "Btn.1");
    const auto hearing = observeNotification(kMidiReceived, [](const auto&) { ADD_FAILURE(); });
    {
        JackController unit("unit");
        midi.open();
        ASSERT_TRUE(await(midi, [&] { return unit.heard.size() == 4; }));
        // All four lights are put out first, whatever they showed before.
        for (uint8_t led = 80; led < 84; ++led)
            EXPECT_EQ(unit.heard.pop(), (MidiBytes{0xB0, led, 0}));
        unit.send(81, 64);
        ASSERT_TRUE(await(midi, [&] { return unit.heard.size() == 1; }));
        EXPECT_EQ(unit.heard.pop(), (MidiBytes{0xB0, 81, 127}));
    }
    EXPECT_TRUE(await(midi, [&] { return !box.isConnected(); }));
    // The unit left without a release, and its button must not stay down.
    EXPECT_FALSE(box.isDown("Btn.1"));
}

TEST(JackMidi, aProgramChangeKnowsOfOneRightBehindItAndKeepsItsPlace) {
    JackServer server(48000, 256);
    MidiManager midi;
    std::string heard;
    const auto hearing = observeNotification(kMidiReceived, [&](const Notification& news) {
        heard += news.info["value"].asString() + ">" + news.info["next"].asString() + " ";
    });
    JackController knob("knob");
    // All are queued while the port is unwired, so they leave together, in this order.
    for (const MidiBytes& bytes : {MidiBytes{0xC0, 1}, {0xC0, 2}, {0xB0, 4, 3}, {0xC0, 4}})
        ASSERT_TRUE(knob.sent.push(bytes));
    midi.open();
    // Lets all four arrive before the first is delivered.
    for (int i = 0; i < 2000 && knob.sent.size() > 0; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_TRUE(await(midi, [&] { return heard.ends_with("4> "); }));
    // Only the first has a program change right behind it. After 2 comes a control change, and 4
    // is the last.
    EXPECT_EQ(heard, "1>2 2> 3> 4> ");
}

TEST(JackMidi, whatIsPressedWhileAPresetLoadsComesBeforeTheWindowsTurn) {
    JackServer server(48000, 256);
    MidiManager midi;
    std::string heard;
    JackController board("board");
    const auto hearing = observeNotification(kMidiReceived, [&](const Notification& news) {
        heard += news.info["value"].asString() + " ";
        if (news.info["type"] != "PC") return;
        // Sent from within the handler, so it arrives while the first message is still being dealt
        // with.
        EXPECT_TRUE(board.sent.push(MidiBytes{0xB0, 4, 3}));
        std::this_thread::sleep_for(std::chrono::milliseconds(300));  // as a preset takes to load
    });
    ASSERT_TRUE(board.sent.push(MidiBytes{0xC0, 1}));
    midi.open();
    // The condition holds after the first message, yet the second must have been delivered too
    // when await returns.
    EXPECT_TRUE(await(midi, [&] { return !heard.empty(); }));
    EXPECT_EQ(heard, "1 3 ");
}

TEST(JackMidi, aServerThatHangsIsLeftAloneASecondAfterTheEndBegan) {
    JackServer server(48000, 256);
    std::optional<MidiManager> midi(std::in_place);
    midi->open();
    {
        const JackController knob("knob");
        // Shows that the manager is connected to the server before that hangs.
        ASSERT_TRUE(await(*midi, [&] { return !midi->ports().sources.empty(); }));
    }
    server.hang();
    const auto begin = std::chrono::steady_clock::now();
    midi->close();
    std::this_thread::sleep_for(std::chrono::milliseconds(900));  // the sound fades
    midi.reset();
    // The second of patience counts from close(), so about 100 ms are left for the reset. Counted
    // from the reset, it would make 1900 ms in all and fail.
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(1800));
    // Lets the jobs that hang come to their end while the server still exists.
    server.goOn();
    while (!awaitDeviceJobs()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
}
