/*
 * Tries MIDI input and the lights of the stompbox unit on the real ALSA sequencer, with virtual
 * ports in place of hardware. A Controller offers a port that sends and one that listens;
 * destroying it takes both away, as if it were unplugged. The tests wait with await on the manager
 * and watch kMidiReceived for what comes through.
 */
#include <gtest/gtest.h>
#include <rtmidi/RtMidi.h>
#include <unistd.h>

#include <algorithm>

#include "control/accessories/StompboxAccessory.h"
#include "control/awaitMidi.h"
#include "core/AppPreference.h"
#include "support/TempHome.h"

namespace {

/// A foot controller on the sequencer.
struct Controller {
    explicit Controller(const char* name)
        : out(RtMidi::LINUX_ALSA, name), in(RtMidi::LINUX_ALSA, name) {
        out.openVirtualPort("out");
        in.openVirtualPort("in");
    }
    void send(const std::vector<uint8_t>& bytes) { out.sendMessage(&bytes); }
    /// All that has come so far.
    const std::vector<uint8_t>& heard() {
        // An empty message means that the queue is drained.
        for (std::vector<uint8_t> one; in.getMessage(&one), !one.empty();)
            m_heard.insert(m_heard.end(), one.begin(), one.end());
        return m_heard;
    }

    RtMidiOut out;
    RtMidiIn in;
    // Messages run together here without borders, so the tests go by the number of bytes and the
    // last one.
    std::vector<uint8_t> m_heard;
};

class AlsaMidiTest : public testing::Test {
protected:
    void SetUp() override {
        if (access("/dev/snd/seq", R_OK | W_OK) != 0) GTEST_SKIP() << "There is no sequencer.";
        // Keeps JACK clients away from a default server that may be running on this machine. It
        // has to be set before a test opens midi.
        setenv("JACK_DEFAULT_SERVER", "none", 1);
    }
    // With isThere false it waits for the source to vanish.
    bool comesToHave(const std::string& source, bool isThere = true) {
        return await(midi, [&] {
            return (std::ranges::count(midi.ports().sources, source) > 0) == isThere;
        });
    }

    MidiManager midi;
};

}  // namespace

TEST_F(AlsaMidiTest, eachPressArrivesOnceWhateverComesAndGoes) {
    std::string heard;
    const auto hearing = observeNotification(
        kMidiReceived, [&](const auto& news) { heard += news.info["value"].asString() + " "; });
    const auto press = [&](Controller& controller, const std::vector<uint8_t>& bytes) {
        // Growth shows only that something came; a message delivered twice is caught by the
        // comparison of the whole text at the end.
        const std::size_t before = heard.size();
        controller.send(bytes);
        EXPECT_TRUE(await(midi, [&] { return heard.size() > before; }));
    };
    // Exists before open(), while the later ones appear after it.
    Controller early("early");
    midi.open();
    ASSERT_TRUE(comesToHave("early:out"));
    press(early, {0xB0, 7, 1});
    for (const uint8_t program : {2, 3}) {
        // The one of the pass before has the same name, so it must be seen to go before its
        // successor can count as new.
        ASSERT_TRUE(comesToHave("late:out", false));
        Controller late("late");
        ASSERT_TRUE(comesToHave("late:out"));
        press(late, {0xC0, program});
    }
    // Back between two looks, with the numbers that it had.
    std::optional<Controller> loose("loose");
    ASSERT_TRUE(comesToHave("loose:out"));
    // The old controller is destroyed before the new one is made, and here nothing waits for its
    // port to vanish in between.
    loose.emplace("loose");
    std::this_thread::sleep_for(std::chrono::seconds(2));
    press(*loose, {0xC0, 4});
    press(early, {0xF0, 'H', 'A', 'R', 'V', 'O', 0xF7});
    EXPECT_EQ(heard, "1 2 3 4 HARVO ");
}

TEST_F(AlsaMidiTest, theUnitGetsItsLightsEachTimeItComes) {
    AppPreference::setStringValue("unit:out", kUnitSourceSetting);
    AppPreference::setStringValue("unit:in", kUnitLightsSetting);
    StompboxAccessory box(midi);
    box.scene.assignEventDescriptor("Preset.NextPreset", "Btn.1");
    // What the unit sends is for the box alone and must not be announced as ordinary MIDI.
    const auto hearing = observeNotification(kMidiReceived, [](const auto&) { ADD_FAILURE(); });
    midi.open();
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(await(midi, [&] { return !box.isConnected(); }));
        Controller unit("unit");
        // Twelve bytes are four messages of three, one for each light.
        ASSERT_TRUE(await(midi, [&] { return unit.heard().size() >= 12; }));
        // Control 81 is Btn.1. The box answers by lighting it, so the last byte heard becomes 127.
        unit.send({0xB5, 81, 64});
        EXPECT_TRUE(await(midi, [&] { return unit.heard().back() == 127; }));
    }
}
