/*
 * Follows a control from raw bytes to a fired event, with no device attached: the parser, the
 * scenes, the MIDI table, the detection of presses and the watch's socket. The MIDI table tests
 * post kMidiReceived themselves and listen through handlers on the shared EventManager. That
 * manager and the preferences outlive a single test, so these tests remove their handlers and
 * leave Midi.Enabled off at the end.
 */
#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "buildPaths.h"
#include "control/accessories/AccessoryManager.h"
#include "control/eventTree.h"
#include "control/midi/MidiParser.h"
#include "control/watch/QKWatchService.h"
#include "core/events/EventManager.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"
#include "support/python.h"

TEST(MidiParser, findsWholeMessagesOnly) {
    // Each row holds packets for one parser and the messages that it should find. In the second,
    // 08 50 has no status byte of its own and is dropped, and so is the note. A control change cut
    // between packets is lost, as in the third, but a SysEx may span them and may have a clock
    // byte, F8, inside. Any other status byte within a SysEx spoils it, and so does a length of
    // 70,000.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"\xB0\x07\x64\xC2\x05"}, "CC100 PC5 "},
        {{"\xB0\x07\x64\x08\x50", "\x90\x40\x7F"}, "CC100 "},
        {{"\xB0\x07", "\x64", "\xB0\x07\xC0\x01"}, "PC1 "},
        {{"\xF0HARVO \xF8x", "y\xF7"}, "SEHARVO xy "},
        {{"\xF0\xB0\x07\x64\xF7"}, ""},
        {{"\xF0HARVO \xC3x\xF7"}, ""},
        {{"\xF0HARVO cut", "\xC0\x03"}, "PC3 "},
        {{"\xF0HARVO" + std::string(70000, 'x') + "\xF7"}, ""},
    };
    for (const auto& [packets, expected] : cases) {
        // A new one for each row, because a parser remembers an unfinished SysEx from packet to
        // packet.
        MidiParser parser;
        std::string found;
        for (const std::string& packet : packets) {
            parser.parse(std::vector<uint8_t>(packet.begin(), packet.end()),
                         [&](const Json::Value& one) {
                             found += one["type"].asString() + one["value"].asString() + " ";
                         });
        }
        EXPECT_EQ(found, expected);
    }
}

TEST(Scenes, aBrokenOneIsPutAsideAndPythonReadsTheNewOne) {
    AccessoryScene scene("Trial");
    const auto file = scene.scenePathOfIndex(1);
    create_directories(file.parent_path());
    // Cut off in the middle, so it can't be read as a plist. It has to survive under the longer
    // name when the assignment below writes a new file.
    ASSERT_TRUE(writeWhole(file, "<plist><dict>"));
    scene.setSceneIndex(1);
    scene.assignEventDescriptor("Tuner.Toggle", "3");
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".broken"));
    // Python reads the file on its own terms, so a mistake shared by the program's writer and
    // reader would still show.
    EXPECT_EQ(
        python("import plistlib; print(plistlib.load(open(\"" + file.string() + "\", \"rb\")))"),
        "{'3': 'Tuner.Toggle'}\n");
    // Nothing was assigned in this scene, so it must come up empty and not keep what the last one
    // had. Going back then proves that the assignment was read again.
    scene.setSceneIndex(2);
    EXPECT_EQ(scene.eventDescriptorForControl("3"), "");
    scene.setSceneIndex(1);
    EXPECT_EQ(scene.eventDescriptorForControl("3"), "Tuner.Toggle");
}

TEST(Scenes, stageButtonsThatLeadToEachOtherArePressedOnce) {
    LiveViewAccessory live;
    live.scene.assignEventDescriptor("LiveViewBtn.1", "LiveViewBtn.0");
    live.scene.assignEventDescriptor("LiveViewBtn.0", "LiveViewBtn.1");
    int presses = 0;
    const auto counting = live.pressed.add([&](const auto&) { ++presses; });
    live.tap("LiveViewBtn.0");
    // Button 0 leads to 1, and 1 leads back to 0, which is already being pressed and isn't pressed
    // again. That makes two.
    EXPECT_EQ(presses, 2);
}

TEST(MidiTable, aSavedAssignmentFiresAfterARestartWhileMidiIsOn) {
    // This accessory is gone at the end of the line, so the next one can know the assignments only
    // from what was saved.
    MidiAccessory().setAssignments({{10, "Trial"}, {3, "Other"}});
    const MidiAccessory midi;
    // They come back in order of control number, not in the order given.
    EXPECT_EQ(midi.assignments().at(0).ccNum, 3);
    std::vector<float> values;
    EventManager::sharedInstance().addEventHandler(
        [&](const auto&, const Json::Value& fired) { values.push_back(fired["value"].asFloat()); },
        {}, "Trial");
    // The same message is posted with MIDI on and then off. Only the first may fire, so a single
    // value is expected, 64 scaled by 127.
    for (const bool isOn : {true, false}) {
        AppPreference::setBoolValue(isOn, "Midi.Enabled");
        postNotification(
            {kMidiReceived, "", jsonObject({{"type", "CC"}, {"control", 10}, {"value", 64}})});
    }
    EventManager::sharedInstance().removeEventHandler("Trial");
    EXPECT_EQ(values, std::vector{64 / 127.0f});
}

TEST(MidiTable, aJobThatAControlHasTwiceFiresOnce) {
    // Must be written before the accessory is made, which reads it. A control may have a list of
    // jobs, as CC.10, or a single one, as CC.11.
    ASSERT_TRUE(writeWhole(libPath() / "MidiDescriptor.json",
                           R"({"CC.10": [{"Name": "Trial"}, {"Name": "Trial"}, {"Name": "Other"}],
                               "CC.11": {"Name": "Other"}})"));
    MidiAccessory midi;
    std::string fired;
    // Relies on the handlers having run by the time postNotification returns.
    const auto press = [&fired] {
        fired.clear();
        postNotification(
            {kMidiReceived, "", jsonObject({{"type", "CC"}, {"control", 10}, {"value", 64}})});
        return fired;
    };
    EventManager& events = EventManager::sharedInstance();
    events.addEventHandler([&](const auto&, const auto&) { fired += "Trial "; }, {}, "Trial");
    events.addEventHandler([&](const auto&, const auto&) { fired += "Other "; }, {}, "Other");
    AppPreference::setBoolValue(true, "Midi.Enabled");
    EXPECT_EQ(press(), "Trial Other ");
    // Of two equal jobs the later one stays: Other, Trial, Other becomes Trial, Other.
    midi.setAssignments({{10, "Other"}, {10, "Trial"}, {10, "Other"}});  // learned again
    EXPECT_EQ(press(), "Trial Other ");
    AppPreference::setBoolValue(false, "Midi.Enabled");
    // The handlers refer to local variables, so they must not outlive the test.
    for (const char* event : {"Trial", "Other"}) events.removeEventHandler(event);
}

TEST(MidiTable, aPressThatIsLearnedFiresNothingWhateverItSends) {
    // No control has this number, so firedBy can take it to mean a program change.
    constexpr int kProgram = -1;
    MidiAccessory midi;
    // Controls 11 and 12 share a job, so that a leftover message from 12 would show if it fired.
    midi.setAssignments({{10, "Tuner.Toggle"}, {11, "Main.Volume"}, {12, "Main.Volume"}});
    AppPreference::setBoolValue(true, "Midi.Enabled");
    EventManager& events = EventManager::sharedInstance();
    std::string fired;
    for (const std::string event : {"Tuner.Toggle", "Main.Volume", "Preset.ChangeTo"}) {
        // The name is copied, since the loop's variable ends before the handler is called.
        events.addEventHandler([&, event](const auto&, const auto&) { fired += event + " "; }, {},
                               event);
    }
    const auto firedBy = [&fired](int control, int value) {
        fired.clear();
        const char* const type = control == kProgram ? "PC" : "CC";
        postNotification({kMidiReceived, "",
                          jsonObject({{"type", type}, {"control", control}, {"value", value}})});
        return fired;
    };
    // Acts out one press of a switch that sends several messages. Two come during learning and two
    // after it has ended, and the late ones must be silent as well, because they belong to the
    // same press.
    const auto learn = [&](int control) {
        midi.isLearning = true;
        EXPECT_EQ(firedBy(kProgram, 5), "");
        EXPECT_EQ(firedBy(control, 127), "");
        midi.isLearning = false;
        EXPECT_EQ(firedBy(12, 127), "");
        EXPECT_EQ(firedBy(kProgram, 5), "");
    };
    learn(11);
    // Letting go fires nothing but ends the silence, so the next press works, and so do program
    // changes.
    EXPECT_EQ(firedBy(11, 0), "") << "it is let go";
    EXPECT_EQ(firedBy(11, 127), "Main.Volume ") << "it is pressed again";
    EXPECT_EQ(firedBy(kProgram, 5), "Preset.ChangeTo ");
    learn(10);
    // This time the switch isn't let go. Once a long press has passed, other messages fire again,
    // yet the release of control 10 is still silent when it comes at last.
    std::this_thread::sleep_for(SwitchPresses::kLongPress);
    EXPECT_EQ(firedBy(kProgram, 5), "Preset.ChangeTo ");
    EXPECT_EQ(firedBy(10, 0), "");
    EXPECT_EQ(firedBy(10, 127), "Tuner.Toggle ");
    AppPreference::setBoolValue(false, "Midi.Enabled");
    for (const char* event : {"Tuner.Toggle", "Main.Volume", "Preset.ChangeTo"})
        events.removeEventHandler(event);
}

TEST(SwitchPresses, areToldFromReleasesOfAnyKindOfSwitch) {
    // Times count from the start of the row, so a hold lasts as long as the difference between two
    // of them.
    struct Message {
        int ms, value;
        bool isPress;
    };
    // A rise to 64 or more is a press. A fall is one too if the switch seems to latch, which is
    // judged by how long it was held: 2000 ms still passes for a momentary switch, 4000 for a
    // latching one. A single hold doesn't overturn what earlier ones showed. In the row pressed in
    // haste, 1000 to 5000 still counts as a release, and only 6000 to 9900 as a press. Small moves
    // around the middle count for nothing after the first.
    const std::pair<const char*, std::vector<Message>> kSwitches[] = {
        {"momentary",
         {{0, 127, true},
          {40, 0, false},
          {300, 127, true},
          {700, 0, false},
          {5000, 127, true},
          {9000, 0, false},
          {9500, 127, true},
          {9800, 0, false}}},
        {"momentary, under a slow foot",
         {{0, 127, true},
          {2000, 0, false},
          {2100, 127, true},
          {2800, 0, false},
          {2900, 127, true},
          {3800, 0, false},
          {4000, 127, true},
          {5900, 0, false}}},
        // At first it can't be told from a latching one.
        {"momentary, first held for long",
         {{0, 127, true},
          {4000, 0, true},
          {5000, 127, true},
          {5300, 0, false},
          {5500, 127, true},
          {5800, 0, false}}},
        {"momentary, held for long over and over",
         {{0, 127, true},
          {4000, 0, true},
          {5000, 127, true},
          {9000, 0, true},
          {10000, 127, true},
          {14000, 0, true},
          {15000, 127, true},
          {15300, 0, true},
          {16000, 127, true},
          {16300, 0, false}}},
        {"momentary without 0", {{0, 127, true}, {250, 127, true}, {9000, 127, true}}},
        {"latching",
         {{0, 127, true},
          {4000, 0, true},
          {5000, 127, true},
          {9000, 0, true},
          {9300, 127, true},
          {9600, 0, true},
          {9900, 127, true},
          {12000, 0, true}}},
        // At first it can't be told from a momentary one. Every second press works.
        {"latching, first pressed in haste",
         {{0, 127, true},
          {300, 0, false},
          {600, 127, true},
          {900, 0, false},
          {1000, 127, true},
          {5000, 0, false},
          {6000, 127, true},
          {9900, 0, true}}},
        {"any, on a board that tells how they stand when it is plugged in",
         {{0, 0, false}, {300, 127, true}, {4000, 0, true}}},
        {"a pad that sends its pressure",
         {{0, 30, false}, {9, 70, true}, {20, 127, false}, {90, 80, false}, {120, 0, false}}},
        {"a pedal that trembles around its middle, and moves on",
         {{0, 63, false},
          {20, 64, true},
          {40, 63, false},
          {60, 64, false},
          {5000, 63, false},
          {5020, 65, false},
          {5200, 20, true},  // it stayed there as long as a latching switch
          {5400, 66, true}}},
    };
    for (const auto& [kind, messages] : kSwitches) {
        // New for each row, since it learns the kind of switch from the messages before. Times are
        // passed in, so nothing has to sleep.
        SwitchPresses presses;
        const auto start = SwitchPresses::Clock::now();
        for (const auto& [ms, value, isPress] : messages) {
            EXPECT_EQ(presses.isPress(value, start + std::chrono::milliseconds(ms)), isPress)
                << kind << " at " << ms << " ms";
        }
    }
}

TEST(EventTree, offersEveryDescriptorToTheControlsItSuits) {
    std::set<std::string> offered;
    // The names of events sit one level down, as children of folders, and an event may turn up
    // under any of them. The test needs only their union to be complete.
    for (const auto& folder : eventsOfTypes({"toggle", "action", "float"})) {
        for (const auto& leaf : folder["children"]) offered.insert(leaf["id"].asString());
    }
    for (const auto& name : EventManager::sharedInstance().descriptorDetails().getMemberNames()) {
        EXPECT_TRUE(offered.contains(name)) << name;
    }
    // Counts folders, not events, so a new folder with a float event changes this number.
    EXPECT_EQ(eventsOfTypes({"float"}).size(), 2u);
}

TEST(Watch, talksWithPythonAndIgnoresWhatIsNoRecord) {
    // Python inherits this and looks for the socket in the same directory. It must be set before
    // either side works out the path.
    setenv("XDG_RUNTIME_DIR", tempHome.path.c_str(), 1);
    QKWatchService service;
    service.add("G", "ECHO", [](const WatchCommand& request, const auto& ack) {
        WatchCommand reply{"QKArrayCommand"};
        reply.fields["array"].append(request.fields["stringValue"]);
        ack(reply);
    });
    WatchServer server(
        [&](const auto& request, const auto& ack) { service.handleIncomingRequest(request, ack); });
    ASSERT_TRUE(server.listen(WatchServer::usualPath()));
    // Runs on another thread, because this one has to serve. The first connection sends a
    // beginning and then stalls, which must not hold up the rest. Seven bad requests follow: an
    // empty one, one cut short, lists nested 30 deep that would unfold to 4 to the power of 30
    // items, a list that contains itself, an unsuitable class, an unknown group and a number that
    // is NaN. Each must get no answer, and the good one after them must still get its own.
    auto printed = std::async(std::launch::async, python, R"(
import sys; sys.dont_write_bytecode = True; sys.path.insert(0, ")" VOXARI_SOURCE_DIR R"(/tools")
from watch import *
stalled = socket.socket(socket.AF_UNIX); stalled.connect(socket_path()); stalled.send(b"\0\0\1\0x")
good = pack("G", "ECHO", "QKStringCommand", {"stringValue": "Bank"})
bomb, loop = [0], []
for _ in range(30): bomb = [bomb] * 4
loop.append(loop)
wrap = lambda one: plistlib.dumps({"WATCH_COMMAND": plistlib.dumps(one, fmt=plistlib.FMT_BINARY)}, fmt=plistlib.FMT_BINARY)
bad = [b"", good[:-9], wrap(bomb), wrap(loop), pack("G", "ECHO", "NSObject", {}),
       pack("H", "ECHO", "QKBaseCommand", {}),
       pack("G", "ECHO", "QKFloatGeneralCmd", {"kGeneralFloat": float("nan")})]
print([ask(one) for one in bad].count(None), ask(good)["array"], oct(os.stat(socket_path()).st_mode)[-3:]))");
    // Waits a millisecond between turns and goes on until Python has ended, not just until the
    // good answer is sent.
    while (printed.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
        server.serve();
    // Seven refusals, the echoed text, and a socket that only its owner may read and write.
    EXPECT_EQ(printed.get(), "7 ['Bank'] 600\n");
}
