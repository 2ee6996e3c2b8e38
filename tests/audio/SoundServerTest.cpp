// Real servers, without a sound card, come, go and hang while the sound runs.

#include <gtest/gtest.h>

#include "JackServer.h"
#include "SoundServers.h"
#include "audio/devices/CardWires.h"
#include "audio/devices/JackDevice.h"
#include "audio/io/QKAudiobus.h"
#include "core/Free.h"
#include "core/JackClients.h"
#include "core/events/notifications.h"
#include "jackloop/JackLoop.h"
#include "support/sanitized.h"
#include "support/shell.h"
#include "tone.h"

// GoogleTest finds this by the namespace of SoundServer, so it stands outside the unnamed one.
// Without it, a failing case would be named by the address of its server.
void PrintTo(const SoundServer* server, std::ostream* out) { *out << server->name; }

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

/// The sound, as a window keeps it going.
class Sound {
public:
    // Fades of 10 ms let isPlaying() follow a change soon. Background mode is off so that a
    // minimised window falls silent, which several events below rely on. An empty name chooses no
    // device.
    explicit Sound(const char* chosen) {
        io.audioPluginAgents.add(m_others);
        io.set({{QKAudioIO::kFadeInTime, 0.01},
                {QKAudioIO::kFadeOutTime, 0.01},
                {QKAudioIO::kAllowBackgroundMode, false}});
        io.preferDevice(chosen);
        io.fadeIn();
    }
    // Does the window's work every 5 ms until the condition holds or the time is up. The condition
    // is asked once more at the end, so it runs at least once and must bear being repeated. One
    // that is always false just keeps the sound going for the whole limit.
    template <class Condition>
    bool until(const Condition& isSo, std::chrono::seconds limit = 20s) {
        for (const auto end = Clock::now() + limit; !isSo() && Clock::now() < end;) {
            const auto before = Clock::now();
            io.poll();
            m_others->poll();
            // Times the two polls alone, not the condition, which may start a slow shell command.
            EXPECT_LT(Clock::now() - before, 1s) << "the window would stand still";
            std::this_thread::sleep_for(5ms);
        }
        return isSo();
    }
    // Both halves are needed: a minimised window can have a device open, and so name it, without
    // playing.
    bool playsOn(const std::string& device, std::chrono::seconds limit = 20s) {
        return until([&] { return io.isPlaying() && io.getStr(QKAudioIO::kDevice) == device; },
                     limit);
    }

    // Declared before m_others, which is built from it and so has to be destroyed first.
    QKAudioIO io;

private:
    std::shared_ptr<QKAudiobus> m_others = std::make_shared<QKAudiobus>(io);
};

class SoundServerTest : public testing::TestWithParam<const SoundServer*> {};

TEST_P(SoundServerTest, theSoundReturnsWithTheServerAndOneThatHangsHoldsNothingUp) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    RunningServer server(*GetParam());
    // An optional, so that the closing of the sound can be timed below while the server still
    // hangs.
    std::optional<Sound> sound("pulse");
    ASSERT_TRUE(sound->playsOn("pulse")) << sound->io.trouble();
    sound->until([] { return false; }, 3s);
    server.stop();
    ASSERT_TRUE(sound->until([&] { return !sound->io.isPlaying(); }));
    EXPECT_NE(sound->io.trouble(), "");
    server.start();
    ASSERT_TRUE(sound->playsOn("pulse")) << sound->io.trouble();

    // A stopped process keeps its sockets open, so no broken connection tells the client of it,
    // unlike after stop(). The sound has to notice that nothing moves any more.
    server.hang();
    EXPECT_TRUE(sound->until([&] { return !sound->io.isPlaying(); }));
    EXPECT_NE(sound->io.trouble(), "");
    const auto before = Clock::now();
    // Closing must not wait for an answer from the stopped server. The server itself ends
    // afterwards, since SIGKILL also ends stopped processes.
    sound.reset();
    EXPECT_LT(Clock::now() - before, 3s);
}

INSTANTIATE_TEST_SUITE_P(SoundServer, SoundServerTest, testing::Values(&kPulseAudio, &kPipeWire));

/// What happens beside a PulseAudio that always runs, and where the sound must be soon.
struct Event {
    const char* what;
    // Given to preferDevice(); empty where the sound may pick for itself.
    const char* chosen;
    // Runs before the sound exists, and so sets what it finds when it first looks for a device.
    void (*before)(JackServer& jack);
    // A plain function pointer, so the lambdas in the table can't capture anything and get the
    // server and the sound as arguments.
    void (*event)(JackServer& jack, Sound& sound);
    const char* device;
};
void PrintTo(const Event& event, std::ostream* out) { *out << event.what; }

void nothing(JackServer&) {}
// Also a mark: the test compares its address to know that PulseAudio must play first. A lambda
// with the same body wouldn't be recognised.
void noJack(JackServer& jack) { jack.stop(); }

const Event kEvents[] = {
    {"JACK is started later", "", noJack, [](JackServer& jack, Sound&) { jack.start(); }, "jack"},
    {"JACK was chosen, and is started later", "jack", noJack,
     [](JackServer& jack, Sound&) { jack.start(); }, "jack"},
    {"JACK was killed, and is back after another server took its place", "", nothing,
     [](JackServer& jack, Sound& sound) {
         EXPECT_TRUE(sound.playsOn("jack"));
         jack.stop(SIGKILL);
         EXPECT_TRUE(sound.playsOn("pulse", 5s));
         jack.start();
     },
     "jack"},
    {"JACK is started again while the window is minimised, and a program is wired", "", nothing,
     [](JackServer& jack, Sound& sound) {
         // With "", the window is minimised first, so nothing takes the place of the killed JACK
         // and the device's name becomes empty. With "pulse", JACK dies while the window is open,
         // PulseAudio takes over, and the window is minimised after that.
         for (const char* standIn : {"", "pulse"}) {  // the window is minimised before or after it
             EXPECT_TRUE(sound.playsOn("jack"));
             if (!*standIn) sound.io.enterBackground();
             jack.stop(SIGKILL);
             EXPECT_TRUE(
                 sound.until([&] { return sound.io.getStr(QKAudioIO::kDevice) == standIn; }));
             if (*standIn) sound.io.enterBackground();
             jack.start();
             EXPECT_TRUE(
                 sound.until([&] { return sound.io.getStr(QKAudioIO::kDevice) == "jack"; }, 5s));
             // JACK is open again, so that others find its ports, but a minimised window stays
             // silent until a program is wired to them.
             EXPECT_FALSE(sound.io.isPlaying());
             JackLoop other;
             EXPECT_TRUE(other.wire("Voxari:input", "Voxari:output"));
             EXPECT_TRUE(sound.playsOn("jack", 2s));
             // Opens the window again for the next round, which begins by waiting for sound on
             // JACK.
             sound.io.becomeActive();
         }
     },
     "jack"},
    {"JACK hangs from the start", "", [](JackServer& jack) { jack.hang(); },
     [](JackServer&, Sound&) {}, "pulse"},
    {"JACK hangs, and another device is chosen", "", [](JackServer& jack) { jack.hang(); },
     [](JackServer&, Sound& sound) {
         // Leaves the attempt to open the hanging JACK a second to get under way, so that the new
         // choice comes in the middle of it. PulseAudio then has three seconds to play.
         sound.until([] { return false; }, 1s);
         sound.io.preferDevice("pulse");
         sound.io.fadeIn();
         EXPECT_TRUE(sound.until([&] { return sound.io.isPlaying(); }, 3s));
     },
     "pulse"},
    {"a program is wired to the ports of a minimised window", "", nothing,
     [](JackServer&, Sound& sound) {
         JackLoop other;
         // In each pair, the other program's sound goes into the first port and is taken out of
         // the second.
         const std::pair<const char*, const char*> kWays[] = {
             {"Voxari:DedevEzi_Output", "Voxari:DedevEzi_Input"},
             {"Voxari:input", "Voxari:output"},
         };
         for (const auto& [into, outOf] : kWays) {
             EXPECT_TRUE(sound.playsOn("jack"));
             sound.io.enterBackground();
             EXPECT_FALSE(sound.io.isPlaying());
             EXPECT_TRUE(other.wire(into, outOf));
             EXPECT_TRUE(sound.until([&] { return sound.io.isPlaying(); }, 1s)) << outOf;
             // Nothing is polled between these calls and the check: with a program still wired,
             // minimising must leave the sound on at once.
             sound.io.becomeActive();
             sound.io.enterBackground();
             EXPECT_TRUE(sound.io.isPlaying()) << outOf;
             other.unwire();
             EXPECT_TRUE(sound.until([&] { return !sound.io.isPlaying(); }, 1s)) << outOf;
             sound.io.becomeActive();
         }
     },
     "jack"},
};

class BestWayTest : public testing::TestWithParam<Event> {};

// PulseAudio runs throughout as the fallback. The order matters: JACK is brought into its first
// state before the sound looks for devices, and the event happens to a sound that exists already.
TEST_P(BestWayTest, isFoundWhateverHappens) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    RunningServer pulse(kPulseAudio);
    JackServer jack(48000, 256);
    GetParam().before(jack);
    Sound sound(GetParam().chosen);
    // Without this wait, JACK could be back before the sound had settled on PulseAudio, and its
    // later arrival wouldn't be tested.
    if (GetParam().before == noJack) {
        ASSERT_TRUE(sound.playsOn("pulse")) << sound.io.trouble();
    }
    GetParam().event(jack, sound);
    EXPECT_TRUE(sound.playsOn(GetParam().device)) << sound.io.trouble();
}

INSTANTIATE_TEST_SUITE_P(SoundServer, BestWayTest, testing::ValuesIn(kEvents));

/// PipeWire has a libjack of its own, which only a program started by pw-jack finds. Once in some
/// fifty times its server dies or tells its clients nothing of a change, so a second one may do.
TEST(SoundServer, PipeWiresCardIsFollowed) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    // The test program runs itself again under pw-jack, so it needs the path of its own file.
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    ShellAnswer inside;
    for (int servers = 0; servers < 2 && inside.status != 0; ++servers) {
        std::printf("%s", inside.text.c_str());
        RunningServer server(kPipeWire);
        // The DISABLED_ prefix keeps the inner tests out of a plain run, and the filter picks them
        // by the end of their names, which a new one must share. They inherit the environment that
        // RunningServer has set and use one server together, so each test names its own cards.
        inside = runShell(AMONG_SERVERS "pw-jack " + quoted(self) +
                          " --gtest_also_run_disabled_tests --gtest_filter=*_insidePwJack 2>&1");
    }
    EXPECT_EQ(inside.status, 0) << inside.text;
}

// Makes a condition for until(). The command looks at Voxari's output port and the two lines below
// it, where pw-link lists its connections, and succeeds if the text is found there. Any part of a
// name matches: "null" finds "null-sink", and ":playback" fits whichever card has such a port.
auto leadsTo(const char* card) {
    return [command = "pw-link -l | grep -A 2 '^Voxari:output$' | grep " + std::string(card)] {
        return succeeds(command);
    };
}

TEST(SoundServer, DISABLED_insidePwJack) {
    Sound sound("jack");
    ASSERT_TRUE(sound.playsOn("jack")) << sound.io.trouble();
    EXPECT_TRUE(sound.until(leadsTo("null")));
    // The wire to the card must not count as another program's, or a minimised window would go on
    // playing for it.
    EXPECT_FALSE(sound.until([&] { return sound.io.isNeededByOthers(); }, 1s)) << "by a card";
    ASSERT_TRUE(succeeds(makeCard("late")));
    ASSERT_TRUE(succeeds("pactl set-default-sink late"));
    EXPECT_TRUE(sound.until(leadsTo("late")));
    EXPECT_FALSE(leadsTo("null")());

    // What the player wires stays.
    ASSERT_TRUE(
        succeeds("port=$(pw-link -i | grep null | head -1) && "
                 "pw-link Voxari:output \"$port\" && pactl set-default-sink null-sink"));
    // Five seconds in which the new default could wrongly be followed. The check is on "late", as
    // the player's own wire leads to "null" in either case.
    sound.until([] { return false; }, 5s);
    EXPECT_TRUE(leadsTo("late")());
    EXPECT_TRUE(sound.playsOn("jack"));
}

TEST(SoundServer, DISABLED_otherProgramsHearNoneOfAChangeOfCards_insidePwJack) {
    ASSERT_TRUE(succeeds(makeCard("next")));
    Sound sound("jack");
    ASSERT_TRUE(sound.playsOn("jack")) << sound.io.trouble();
    JackLoop other;
    ASSERT_TRUE(other.wire("Voxari:DedevEzi_Output", "Voxari:DedevEzi_Input"));
    sound.until([] { return false; }, 2s);
    // Eight seconds of one constant value, in which a gap stands out.
    const std::vector<float> steady(static_cast<std::size_t>(8 * other.rateHz()), 0.5f);
    // play() runs on a thread of its own, since this one has to go on polling for the card to
    // change. The future comes after all that the lambda refers to, and its destructor waits for
    // the thread.
    auto taking = std::async(std::launch::async, [&] { return other.play(steady); });
    sound.until([] { return false; }, 1s);
    ASSERT_TRUE(succeeds("pactl set-default-sink next"));
    EXPECT_TRUE(sound.until(leadsTo("next")));
    // Polls until the recording is complete; get() alone would block and leave the sound without
    // its polls.
    sound.until([&] { return taking.wait_for(0s) == std::future_status::ready; });
    EXPECT_LT(longestHole(taking.get()), other.rateHz() / 4) << "some periods, on a busy machine";
}

TEST(SoundServer, DISABLED_aCardWaitsUntilNobodyRecordsAndOneThatGoesIsReplaced_insidePwJack) {
    ASSERT_TRUE(succeeds(makeCard("first")) && succeeds("pactl set-default-sink first"));
    Sound sound("jack");
    ASSERT_TRUE(sound.playsOn("jack")) << sound.io.trouble();
    ASSERT_TRUE(sound.until(leadsTo("first")));
    std::optional<JackLoop> other(std::in_place);
    // This program records from the port that also feeds the card, so a change of cards could be
    // heard in its recording.
    ASSERT_TRUE(other->wire("Voxari:DedevEzi_Output", "Voxari:output"));
    ASSERT_TRUE(succeeds(makeCard("second")) && succeeds("pactl set-default-sink second"));
    const auto waits = [&sound] {
        return sound.io.whyNoInterface().ends_with(
            " waits while other programs are connected to Voxari.");
    };
    EXPECT_TRUE(sound.until(waits));
    EXPECT_TRUE(leadsTo("first")());
    // The client goes, and with it the reason to wait: the card follows, and the message is
    // cleared.
    other.reset();
    EXPECT_TRUE(sound.until(leadsTo("second")));
    EXPECT_FALSE(leadsTo("first")());
    EXPECT_TRUE(sound.until([&] { return sound.io.whyNoInterface().empty(); }));

    other.emplace();
    ASSERT_TRUE(other->wire("Voxari:DedevEzi_Output", "Voxari:output"));
    sound.until([] { return false; }, 2s);
    const std::vector<float> steady(static_cast<std::size_t>(6 * other->rateHz()), 0.5f);
    auto taking = std::async(std::launch::async, [&] { return other->play(steady); });
    sound.until([] { return false; }, 1s);
    // A card that is gone can't be waited for. This time the wire moves although a program
    // records, and the hole must stay below a quarter of a second, which is 12000 frames at 48000
    // Hz.
    ASSERT_TRUE(succeeds(pullOut("second")));
    EXPECT_TRUE(sound.until([] { return !leadsTo("second")() && leadsTo(":playback")(); }));
    sound.until([&] { return taking.wait_for(0s) == std::future_status::ready; });
    EXPECT_LT(longestHole(taking.get()), other->rateHz() / 4);
}

/// Counts the blocks that a take would record.
struct Take : ProcessBlock {
    void process(const SoundBlock&) noexcept override { ++blocks; }
    // Atomic, as the test reads it while blocks may be coming in.
    std::atomic<int> blocks = 0;
};

TEST(SoundServer, DISABLED_aTakeWaitsForItsCardAndGoesOnWithAnotherAfterAWhile_insidePwJack) {
    const std::string plugIn = makeCard("ours") + " && pactl set-default-sink ours";
    ASSERT_TRUE(succeeds(plugIn));
    // Declared before the sound, which gets a plain pointer to it.
    Take take;
    Sound sound("jack");
    sound.io.setProcess(&take);
    // True if no block came for the whole time; the first new block ends the wait with false.
    const auto rests = [&](std::chrono::seconds time) {
        const int before = take.blocks;
        return !sound.until([&] { return take.blocks != before; }, time);
    };
    ASSERT_TRUE(sound.playsOn("jack") && sound.until(leadsTo("ours"))) << sound.io.trouble();
    sound.io.isRecording = [] { return true; };
    sound.until([] { return false; }, 1s);

    ASSERT_TRUE(succeeds(pullOut("ours")));
    // until() asks once more after a success, so the take has to rest for two spans of three
    // seconds. That still ends before the ten seconds after which another card would be taken.
    EXPECT_TRUE(sound.until([&] { return rests(3s); }, 8s));
    ASSERT_TRUE(succeeds(plugIn));
    EXPECT_TRUE(sound.until(leadsTo("ours")));
    EXPECT_FALSE(rests(5s));

    const auto lostAt = Clock::now();
    ASSERT_TRUE(succeeds(pullOut("ours")));
    EXPECT_TRUE(sound.until([] { return !leadsTo("ours")() && leadsTo(":playback")(); }));
    // Ten seconds less a little tolerance: the take gives its own card that long to come back
    // before it goes on with another.
    EXPECT_GT(Clock::now() - lostAt, 9900ms);
    EXPECT_FALSE(rests(5s));
    ASSERT_TRUE(succeeds(plugIn));
    EXPECT_TRUE(sound.until(leadsTo("ours")));

    JackLoop other;  // whose sound the take gets, too
    ASSERT_TRUE(other.wire("Voxari:input", "Voxari:DedevEzi_Input"));
    sound.until([] { return false; }, 1s);
    ASSERT_TRUE(succeeds(pullOut("ours")));
    sound.until([] { return false; }, 1s);
    // Blocks must come within six seconds of the loss, too early for the replacement after ten. So
    // it is the wired program that keeps the take going.
    EXPECT_FALSE(rests(5s));
}

TEST(SoundServer, DISABLED_aCardPlaysAgainBesideAWireOfThePlayers_insidePwJack) {
    const std::string plugIn = makeCard("beside") + " && pactl set-default-sink beside";
    ASSERT_TRUE(succeeds(plugIn));
    Sound sound("jack");
    ASSERT_TRUE(sound.playsOn("jack") && sound.until(leadsTo("beside"))) << sound.io.trouble();
    ASSERT_TRUE(succeeds("pw-link Voxari:output \"$(pw-link -i | grep null | head -1)\""));
    sound.until([] { return false; }, 3s);
    ASSERT_TRUE(succeeds(pullOut("beside")));
    sound.until([] { return false; }, 3s);
    ASSERT_TRUE(succeeds(plugIn));
    // The player's wire to the other card must not pass for a reason to leave this one
    // unconnected, and must itself survive the change.
    EXPECT_TRUE(sound.until(leadsTo("beside")));
    EXPECT_TRUE(leadsTo("null")());
}

TEST(SoundServer, DISABLED_aTakeStaysOnItsCardWhileAnotherProgramRecords_insidePwJack) {
    const std::string plugIn = makeCard("again") + " && pactl set-default-sink again";
    ASSERT_TRUE(succeeds(plugIn));
    Sound sound("jack");
    ASSERT_TRUE(sound.playsOn("jack") && sound.until(leadsTo("again"))) << sound.io.trouble();
    JackLoop other;
    ASSERT_TRUE(other.wire("Voxari:DedevEzi_Output", "Voxari:output"));
    sound.until([] { return false; }, 3s);
    ASSERT_TRUE(succeeds(pullOut("again")));
    ASSERT_TRUE(sound.until([] { return !leadsTo("again")() && leadsTo(":playback")(); }));
    // The take begins after the replacement, so its card is the one in use now, and the return of
    // "again" must not move it.
    sound.io.isRecording = [] { return true; };
    sound.until([] { return false; }, 1s);
    ASSERT_TRUE(succeeds(plugIn));
    EXPECT_FALSE(sound.until(leadsTo("again"), 5s));
}

/// PipeWire answers before the desktop has given it the cards.
TEST(SoundServer, DISABLED_aTakeGoesBackToItsCardWhenTheServerIsBack_insidePwJack) {
    ASSERT_TRUE(succeeds(makeCard("interface")));
    ASSERT_TRUE(succeeds(makeCard("speakers")));
    ASSERT_TRUE(succeeds("pactl set-default-sink interface"));
    // Handed to both devices in turn, this carries the card of the take from the first to the
    // second.
    const auto kept = std::make_shared<KeptWires>();
    auto device = openJack({}, kept);
    ASSERT_TRUE(device && leadsTo("interface")());
    (*device)->noteRecording(true);
    // Empties the pointer inside the result, which closes the first device before the next is
    // opened, as when a server goes away.
    device->reset();

    ASSERT_TRUE(succeeds("pactl set-default-sink speakers"));
    device = openJack({}, kept);
    ASSERT_TRUE(device && leadsTo("speakers")());
    ASSERT_TRUE(succeeds("pactl set-default-sink interface"));
    // No Sound polls here, so the loop calls the device itself. The shell command in leadsTo()
    // sets its pace.
    for (const auto end = Clock::now() + 10s; !leadsTo("interface")() && Clock::now() < end;) {
        (*device)->isAlive();
    }
    EXPECT_TRUE(leadsTo("interface")());
}

/// Without aliases, the interface couldn't be told from the built-in card.
TEST(SoundServer, DISABLED_portsTellTheirCard_insidePwJack) {
    jack_client_t* const client = JackClients::open("look");
    ASSERT_TRUE(client);
    const std::unique_ptr<const char*, Free<jack_free>> names(
        jack_get_ports(client, nullptr, JACK_DEFAULT_AUDIO_TYPE, JackPortIsPhysical));
    ASSERT_TRUE(names);
    // JACK wants room for two aliases, each as long as the longest port name with its closing
    // zero.
    std::string alias(static_cast<std::size_t>(jack_port_name_size()), '\0'), other = alias;
    char* const aliases[] = {alias.data(), other.data()};
    EXPECT_GT(jack_port_get_aliases(jack_port_by_name(client, *names), aliases), 0);
    JackClients::close(client);
}

TEST(SoundServer, PulseAudioGetsTheCardBackWhenItRunsAgain) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    // Asks anew at each call, so the same question is put with the server running and after it was
    // killed.
    const auto access = [] { return systemAudio()->accessTo("pulse", "alsa:Intel,0"); };
    RunningServer pulse(kPulseAudio);
    EXPECT_EQ(access(), Access::HeldByOpen);
    pulse.stop();
    EXPECT_EQ(access(), Access::Taken);
}

/// Of a second, here.
TEST(SoundServer, aCardThatWorksInLongPiecesIsPlayed) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    RunningServer pulse(kPulseAudio);
    ASSERT_TRUE(succeeds("pactl load-module module-sine-source source_name=long"));
    ASSERT_TRUE(succeeds("pactl set-default-source long"));
    Sound sound("pulse");
    ASSERT_TRUE(sound.playsOn("pulse")) << sound.io.trouble();
    // Four seconds span several pieces, so the pause between two of them must not be taken for a
    // dead stream.
    EXPECT_FALSE(sound.until([&] { return !sound.io.isPlaying(); }, 4s)) << sound.io.trouble();
}

TEST(SoundServer, aJackWithoutItsCardHoldsNothingUp) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    RunningServer pulse(kPulseAudio);
    // A period of 64 frames at 400 Hz lasts 0.16 s; with the 8192 set below it lasts 20.48 s, far
    // beyond the four seconds allowed.
    JackServer jack(400, 64);
    // The next period comes in 20 s: as good as none.
    ASSERT_TRUE(
        succeeds("/usr/bin/python3 -c 'import jack, os; "
                 "jack.Client(\"x\").blocksize = 8192; os._exit(0)'"));
    Sound sound("");
    EXPECT_TRUE(sound.playsOn("pulse", 4s)) << sound.io.trouble();
    jack.stop(SIGKILL);
    jack.start();  // one that was killed keeps its place on this machine
}

TEST(SoundServer, aJackKnowsThatItsCardWasPulledOut) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    JackServer jack(48000, 256);
    const auto kept = std::make_shared<KeptWires>();
    // Opens a device with the same kept wires each time and closes it again on return. A failure
    // to open comes back as its text.
    const auto lostCard = [&kept] {
        const auto device = openJack({}, kept);
        return device ? (*device)->lostCard() : device.error();
    };
    EXPECT_EQ(lostCard(), "") << "this server never had one";
    kept->setCard({{}, {}, "alsa:Link,0"});
    kept->isRecording = true;  // it stays the one that the take began with
    EXPECT_EQ(lostCard(), "alsa:Link,0");
    const auto trouble = [] {
        for (const DeviceInfo& one : systemAudio()->list()) {
            if (one.id == "jack") return one.trouble;
        }
        // Not empty, so that a missing entry can't pass for a JACK without trouble in the last
        // check.
        return std::string("It isn't in the list.");
    };
    EXPECT_EQ(trouble(), "It has lost its sound card. Start it again.");
    EXPECT_EQ(lostCard(), trouble()) << "nobody waits for it";
    jack.stop();
    EXPECT_FALSE(JackClients::open("MIDI"));
    EXPECT_EQ(trouble(), "");
}

/// The words come once, and stay until there is sound.
TEST(SoundServer, aSuspendedCardIsReportedOnce) {
    if (kSanitized) GTEST_SKIP() << "slow, and the sound libraries aren't built for it";
    RunningServer pulse(kPulseAudio);
    std::string told;
    // Declared after the text that its callback writes to, so it is destroyed first.
    const Registration reports =
        observeNotification(kAudioSessionActiveStateChange, [&told](const Notification& news) {
            told += news.info["success"].asBool() ? "on " : "failed ";
        });
    ASSERT_TRUE(succeeds("pactl suspend-sink 0 1"));
    Sound sound("pulse");
    // Time for repeated attempts; the exact text below shows that they are reported once.
    sound.until([] { return false; }, 15s);
    EXPECT_EQ(told, "failed ");
    ASSERT_TRUE(succeeds("pactl suspend-sink 0 0"));
    EXPECT_TRUE(sound.playsOn("pulse"));
    EXPECT_EQ(told, "failed on ");
}

}  // namespace
