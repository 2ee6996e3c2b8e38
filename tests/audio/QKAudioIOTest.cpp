/*
 * Runs QKAudioIO against a fake sound system that can refuse, hang, fall silent or lose its
 * devices, and checks which device plays, when it changes and what the user is told. Time is the
 * fixture's own: until() moves it on in steps, polls with it and lets the fake devices play in
 * between. Some tests move the clock without playing, which looks to the code like a device that
 * stands still. Reports on the session are gathered as text, so that their number and order can be
 * compared too.
 */
#include "audio/io/QKAudioIO.h"

#include <gtest/gtest.h>

#include "FakeAudio.h"
#include "audio/io/QKAudiobus.h"
#include "core/events/PlayerNews.h"
#include "core/events/notifications.h"

namespace {

using namespace std::chrono_literals;

// One is ranked by where the guitar is plugged in, the other by the path that its sound takes.
// What isn't named keeps its default.
constexpr DeviceRank kInterface{.place = GuitarPlace::Interface};
constexpr DeviceRank kDesktop{.path = SoundPath::Desktop};

class QKAudioIOTest : public testing::Test {
protected:
    QKAudioIOTest() {
        // Next to no fades, so that the sound is at full level or silent soon after a change.
        io.set({{QKAudioIO::kFadeInTime, 0.0}, {QKAudioIO::kFadeOutTime, 0.01}});
        reports = observeNotification(kAudioSessionActiveStateChange, [this](const auto& news) {
            const std::string error = news.info["error"].asString();
            // Success is looked at first: a report of failure gives the reason, and its active
            // state is left aside.
            told += news.info["success"].asBool()
                        ? news.info["activeState"].asBool() ? "on " : "off "
                        : "failed: " + error + " ";
        });
    }
    /// Time goes on, in steps as the window takes them, until that is so.
    template <class Condition>
    bool until(const Condition& isSo, std::chrono::seconds limit = 30s) {
        // The limit is in the test's time, and "now" keeps its value for the next call. The
        // condition is asked before each step, so one that holds already costs no time.
        for (const auto end = now + limit; now < end && !isSo(); now += 20ms) {
            io.poll(now);
            audio->playWhileDevicesChange(0.5f);
        }
        return isSo();
    }
    bool plays() {
        return until([this] { return io.isPlaying(); });
    }
    /// The server plays, stands still after its interface was pulled out, and takes nobody any
    /// more.
    bool losesCardOfServer() {
        audio->isServer = true;
        io.fadeIn();
        if (!playsOn("server")) return false;
        audio->lostCard = "usb";
        audio->take("server");
        // Nothing is played between these two polls, so 2.1 s pass without sound and the server is
        // taken to stand still.
        io.poll(now);
        io.poll(now += 2100ms);
        audio->isServer = false;  // what plays next
        return !io.isPlaying();
    }
    std::string device() const { return io.getStr(QKAudioIO::kDevice); }
    // Both are asked, because a device may be named before its sound has begun.
    bool playsOn(const std::string& id, std::chrono::seconds limit = 30s) {
        return until([&] { return device() == id && io.isPlaying(); }, limit);
    }

    // Shared with the object under test, so that a test can change the devices while they are in
    // use.
    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    QKAudioIO io{audio};
    QKAudioIO::Clock::time_point now = QKAudioIO::Clock::now();
    std::string told;
    // Declared last and so destroyed first: its observer writes into the text above.
    Registration reports;
};

TEST_F(QKAudioIOTest, triesNineTimesAndTellsOnce) {
    audio->refusals = 8;
    io.set(QKAudioIO::kActive, true);
    ASSERT_TRUE(plays());
    // Eight refusals and the one that succeeds.
    EXPECT_EQ(audio->attempts, 9);
    EXPECT_EQ(told, "on ");
    const int starts = audio->starts;
    io.set(QKAudioIO::kActive, true);
    // A second request is answered with a report again, but the device that plays isn't started
    // anew.
    EXPECT_EQ(told, "on on ");
    EXPECT_EQ(audio->starts, starts);
    EXPECT_EQ(device(), "fake");
    EXPECT_EQ(io.getStr(QKAudioIO::kOutputDeviceType), "USBAudio");
}

TEST_F(QKAudioIOTest, aDeviceThatComesLateIsTakenUp) {
    audio->plugIn({});
    io.fadeIn();
    EXPECT_FALSE(until([this] { return io.isPlaying(); }, 5s));
    // The search goes on for 5 s, yet its failure is told once.
    EXPECT_EQ(told, "failed: There is no sound card. ");
    audio->plugIn({{"usb", "USB card"}});
    EXPECT_TRUE(plays());
    EXPECT_EQ(io.trouble(), "");
}

TEST_F(QKAudioIOTest, aBetterDeviceThatComesLateTakesOver) {
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->plugIn({{"usb", "USB card", false, kInterface}, {"fake", "Fake card"}});
    audio->refusals = 2;  // the desktop looks at it first
    // Changing the device would cut the recording, so the better one has to wait for its end.
    io.isRecording = [] { return true; };
    EXPECT_FALSE(until([this] { return device() != "fake"; }, 10s));
    io.isRecording = [] { return false; };
    EXPECT_TRUE(playsOn("usb"));
    audio->plugIn({{"other", "As good a card", false, kInterface},
                   {"usb", "USB card", false, kInterface},
                   {"fake", "Fake card"}});
    // An equal rank is no reason to interrupt the sound.
    EXPECT_FALSE(until([this] { return device() != "usb"; }, 5s));
}

TEST_F(QKAudioIOTest, aServerStaysWhileOtherProgramsNeedTheSound) {
    const DeviceInfo server{"server", "Server of the built-in card", true};
    // Two reasons to stay, tried one after the other: somebody records from us, or another program
    // is connected.
    for (std::atomic<bool>* need : {&audio->isRecorded, &audio->otherProgram}) {
        audio->plugIn({server});
        // Lets the device of the previous round go, so that the search begins afresh with the
        // server alone.
        io.fadeOutAndStop();
        io.release();
        io.fadeIn();
        ASSERT_TRUE(playsOn("server"));
        *need = true;
        audio->plugIn({{"usb", "Guitar Link", false, kInterface}, server});
        EXPECT_FALSE(until([this] { return device() != "server"; }, 10s));
        EXPECT_EQ(io.whyNoInterface(),
                  "Guitar Link waits while other programs are connected to Voxari.");
        *need = false;
        // With the need gone the interface is taken by itself, without a new request.
        EXPECT_TRUE(playsOn("usb"));
    }
}

TEST_F(QKAudioIOTest, anInterfaceThatAnotherProgramHoldsIsNamedOnce) {
    const DeviceInfo interface {
        "usb", "Guitar Link", false, kInterface
    }, builtIn{"fake", "Fake card"};
    // The news are shared by the whole process, so what earlier tests have left there is read away
    // first.
    PlayerNews& news = PlayerNews::sharedInstance();
    while (!news.line().empty()) news.next();
    const auto restart = [this] {
        io.fadeOutAndStop();
        io.fadeIn();
        return plays();
    };
    audio->plugIn({interface, builtIn});
    audio->take("usb");
    io.fadeIn();
    ASSERT_TRUE(plays());
    EXPECT_EQ(news.line(), "Guitar Link: It is busy.");
    news.next();
    ASSERT_TRUE(restart());
    // The line was shown once and must not return with a restart, while the reason can still be
    // asked for.
    EXPECT_EQ(news.line(), "");
    EXPECT_EQ(io.whyNoInterface(), "Guitar Link: It is busy.");
    audio->plugIn({builtIn});
    // An interface that is unplugged has nothing to explain.
    EXPECT_TRUE(until([this] { return io.whyNoInterface().empty(); }));
    audio->plugIn({interface, builtIn});
    // Plugged in again it is tried again, and the reason is back.
    EXPECT_TRUE(until([this] { return io.whyNoInterface() == "Guitar Link: It is busy."; }));
    audio->take("");
    EXPECT_TRUE(playsOn("usb"));
    EXPECT_EQ(io.whyNoInterface(), "");

    DeviceRank desktop = kInterface;
    desktop.path = SoundPath::Desktop;
    audio->plugIn({interface, {"server", "A server, which may hold it", true, desktop}});
    audio->take("usb");
    ASSERT_TRUE(restart());
    EXPECT_EQ(device(), "server");
    // The server on the desktop's path may itself be what holds the interface, so nothing is
    // reported. Joining both texts checks that each is empty.
    EXPECT_EQ(news.line() + io.whyNoInterface(), "");
}

TEST_F(QKAudioIOTest, whatWaitsForTheEndOfARecordingIsSaidToWait) {
    const DeviceInfo interface {
        "usb", "Guitar Link", false, kInterface
    }, builtIn{"fake", "Fake card"};
    audio->endsWhenPulled = true;
    for (const char* chosen : {"", "usb"}) {
        audio->plugIn({interface, builtIn});
        io.fadeOutAndStop();
        io.preferDevice(chosen);
        io.fadeIn();
        ASSERT_TRUE(playsOn("usb"));
        audio->plugIn({builtIn});
        ASSERT_TRUE(playsOn("fake"));
        io.isRecording = [] { return true; };
        // A condition that is never true just lets the time pass, here 3 s.
        until([] { return false; }, 3s);
        audio->plugIn({interface, builtIn});
        until([] { return false; }, 3s);
        // The interface is there again and could play, so the reason given must be the recording
        // and not a fault.
        EXPECT_EQ(io.whyNoInterface(), "Guitar Link waits until the recording is stopped.");
        io.isRecording = [] { return false; };
    }
}

TEST_F(QKAudioIOTest, anInterfaceThatCameBackAsAnyCardIsPlayedItselfAgain) {
    audio->plugIn({{"usb", "Guitar Link", false, kInterface},
                   {"any", "Whatever is set up", false, {.place = GuitarPlace::Unknown}}});
    audio->take("usb");
    io.fadeIn();
    ASSERT_TRUE(plays());
    EXPECT_EQ(device(), "any");
    // Its place is unknown: it may well be the interface that plays here, so nothing is said to be
    // missing.
    EXPECT_EQ(io.whyNoInterface(), "");
    audio->take("");
    audio->holdByOpen("usb");
    // It has 5 s to leave a device that plays well for the one whose place is known.
    EXPECT_TRUE(playsOn("usb", 5s));
}

TEST_F(QKAudioIOTest, anInterfaceThatFailedForLongIsTriedAgainNowAndThen) {
    audio->plugIn({{"usb", "Guitar Link", false, kInterface}, {"fake", "Fake card"}});
    audio->free("usb");
    audio->take("usb");
    io.fadeIn();
    ASSERT_TRUE(plays());
    // The quick tries at the beginning are over after this, and the count starts with the slow
    // ones.
    until([] { return false; }, 20s);
    const int attempts = audio->attempts;
    until([] { return false; }, 60s);
    // Four in a minute are one in 15 s on average.
    EXPECT_LE(audio->attempts - attempts, 4);

    audio->give("usb");  // the desktop plays there by now, and falls silent at each try
    until([] { return false; }, 20s);
    const int before = audio->attempts;
    until([] { return false; }, 60s);
    // Not a single try in a minute, since each would be heard as a gap in the sound of the
    // desktop.
    EXPECT_EQ(audio->attempts, before);
    audio->give("");
    audio->take("");
    // The long pause between tries still has to end within 20 s once the interface is free.
    EXPECT_TRUE(playsOn("usb", 20s));
}

TEST_F(QKAudioIOTest, aGuitarCableGetsTheCardThatPlaysAlready) {
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->holdByOpen("cable fake");
    audio->plugIn(
        {{"cable fake", "Guitar cable, Fake card", false, kInterface}, {"fake", "Fake card"}});
    EXPECT_TRUE(playsOn("cable fake"));
}

TEST_F(QKAudioIOTest, aCableThatFailsInterruptsTheSoundOnce) {
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->holdByOpen("cable fake");
    // The cable can be opened but brings no sound, which shows only after the playing card was
    // given up for it.
    audio->silence("cable fake");
    audio->plugIn(
        {{"cable fake", "Guitar cable, Fake card", false, kInterface}, {"fake", "Fake card"}});
    EXPECT_TRUE(until([this] { return !io.isPlaying(); }));
    EXPECT_TRUE(until([this] { return io.isPlaying(); }, 3000s));
    // Over the 30 s of the default limit the cable must not be tried a second time.
    EXPECT_FALSE(until([this] { return !io.isPlaying(); }));
}

TEST_F(QKAudioIOTest, aDeviceThatBringsNoSoundIsNeverHeardOf) {
    audio->silence("mute");
    audio->plugIn({{"mute", "Mute card"}, {"fake", "Fake card"}});
    io.set(QKAudioIO::kActive, true);
    EXPECT_TRUE(until([this] { return io.isPlaying(); }, 3000s));
    // The mute device leaves no report of failure, as the next one takes over.
    EXPECT_EQ(told, "on ");
    EXPECT_EQ(device(), "fake");
}

TEST_F(QKAudioIOTest, oneThatStandsStillIsReportedAfterTheFirstTry) {
    audio->silence("fake");
    int attempts = 0;  // the next may begin as soon as this one is reported
    const auto reported = observeNotification(kAudioSessionActiveStateChange,
                                              [&](const auto&) { attempts = audio->attempts; });
    io.set(QKAudioIO::kActive, true);
    EXPECT_TRUE(until([&] { return attempts > 0; }, 3000s));
    // The count was noted inside the report, so later attempts don't change it.
    EXPECT_EQ(attempts, 1);
    audio->silence("");
    EXPECT_TRUE(until([this] { return io.isPlaying(); }, 3000s));
}

TEST_F(QKAudioIOTest, aStandInThatIsAboutToPlayIsNoTrouble) {
    // There is no such device, so another has to stand in.
    io.preferDevice("gone");
    io.set(QKAudioIO::kActive, true);
    while (audio->starts < 2) {  // once to see whether it calls
        audio->play();
        io.poll(now);
    }
    io.poll(now += 1100ms);
    EXPECT_EQ(io.trouble(), "");
    EXPECT_TRUE(plays());
    EXPECT_EQ(io.trouble(), "The chosen sound card isn't there.");
}

TEST_F(QKAudioIOTest, afterAnInterruptionTheSoundComesBack) {
    audio->isServer = true;
    // The card is free all the time, but taking it would keep the server from coming back.
    audio->plugIn({{"server", "Server", true}, {"card", "The card that the server needs"}});
    io.fadeIn();
    ASSERT_TRUE(plays());
    std::string events;
    const auto begin =
        io.on("interruptBegin", [&](const auto&, const auto&) { events += "begin "; });
    const auto end = io.on("interruptEnd", [&](const auto&, const auto&) { events += "end "; });

    // The server refuses three times after its return, which must not be enough to move on to the
    // card.
    audio->refusals = 3;
    audio->alive = false;
    EXPECT_TRUE(until([&] { return events == "begin "; }));
    EXPECT_FALSE(io.getBool(QKAudioIO::kActive));
    EXPECT_EQ(io.trouble(), "Server is gone.");
    audio->alive = true;
    // Silence first and then a rise: the sound may not set in at full level.
    EXPECT_TRUE(until([this] { return audio->output() == 0.0f; }));
    EXPECT_TRUE(until([this] { return audio->output() > 0.0f; }));
    EXPECT_LT(audio->output(), 0.5f);  // it rises within a block
    EXPECT_TRUE(plays());
    // The input is 0.5 throughout, so this is a gain of 1.
    EXPECT_EQ(audio->output(), 0.5f);
    EXPECT_EQ(events, "begin end ");
    EXPECT_EQ(told, "on off on ");
    EXPECT_EQ(device(), "server");
}

TEST_F(QKAudioIOTest, aServerThatStandsStillGetsItsTimeToReturn) {
    audio->isServer = true;
    audio->plugIn({{"server", "Server", true}, {"card", "The card that the server needs"}});
    io.fadeIn();
    ASSERT_TRUE(plays());
    until([] { return false; }, 3s);
    io.poll(now);
    // No playing between the polls: the server is alive, but hasn't called for 2.1 s.
    io.poll(now += 2100ms);
    EXPECT_FALSE(io.isPlaying());
    EXPECT_TRUE(plays());
    // It returns to the server, though the card could have been had at once.
    EXPECT_EQ(device(), "server");
}

TEST_F(QKAudioIOTest, aTakeWaitsTenSecondsForTheCardThatItsServerHasLost) {
    const DeviceInfo server{"server", "Server of the interface", true, kInterface}, interface {
        "usb", "Guitar Link", false, kInterface
    }, builtIn{"card", "Built-in card"};
    // Without a recording the card follows after about two seconds. With one it must wait for ten,
    // unless the interface is back sooner: at 4.5 s it is taken within 1.5 s.
    const struct {
        bool isRecording;
        std::chrono::milliseconds back;  // all times since the sound has stopped
        const char* plays;
        std::chrono::milliseconds soonest, latest;
    } kCases[] = {
        {false, 60s, "card", 2s, 4s},
        {true, 60s, "card", 9900ms, 11s},
        {true, 4500ms, "usb", 4500ms, 6s},
    };
    for (const auto& one : kCases) {
        SCOPED_TRACE(testing::Message() << one.isRecording << " " << one.back.count());
        io.isRecording = [&one] { return one.isRecording; };
        audio->plugIn({server, builtIn});
        ASSERT_TRUE(losesCardOfServer());
        // losesCardOfServer() has moved the clock on by 2.1 s after the last sound, and the times
        // in the table count from there.
        const auto stopped = now - 2100ms;
        EXPECT_TRUE(until([&] {
            if (now >= stopped + one.back) audio->plugIn({server, interface, builtIn});
            return io.isPlaying();
        }));
        EXPECT_EQ(device(), one.plays);
        EXPECT_GE(now - stopped, one.soonest);
        EXPECT_LE(now - stopped, one.latest);
        // The one case in which a take had to go on with the built-in card. The recording still
        // runs, yet here the change back is wanted.
        if (one.plays == builtIn.id && one.isRecording) {
            audio->plugIn({server, interface, builtIn});
            EXPECT_TRUE(playsOn("usb", 5s)) << "the take goes back to it";
        }
        // The fake goes back to its first state, as the next case loses its card again.
        audio->lostCard = "";
        audio->take("");
        io.isRecording = [] { return false; };
        io.fadeOutAndStop();
        io.release();
    }
}

TEST_F(QKAudioIOTest, aServerThatCantPlayIsNamedUntilItCan) {
    DeviceInfo server{"server", "Server", true, kInterface, "It has lost its sound card."};
    const DeviceInfo builtIn{"card", "Built-in card"};
    audio->plugIn({server, builtIn});
    audio->take("server");
    io.fadeIn();
    ASSERT_TRUE(playsOn("card"));
    EXPECT_TRUE(until([this] { return !io.trouble().empty(); }, 3s));
    // The built-in card plays without fault. The trouble belongs to the better device that can't.
    EXPECT_EQ(io.trouble(), "Server: It has lost its sound card.");
    server.trouble = "";  // it has ended
    audio->plugIn({server, builtIn});
    EXPECT_TRUE(until([this] { return io.trouble().empty(); }, 3s));
}

TEST_F(QKAudioIOTest, aServerThatStaysAwayGivesWayToAnotherAndThenToACard) {
    const DeviceInfo card{"card", "The card that the server needs"},
        other{"other", "Other", true, kDesktop};
    audio->plugIn({{"server", "Server", true}, card, other});
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->plugIn({card, other});
    audio->alive = false;
    EXPECT_TRUE(until([this] { return !io.isPlaying(); }));
    audio->alive = true;
    const auto lost = now;
    EXPECT_TRUE(playsOn("other", 9s));
    // The lower bounds lie 0.1 s under the two seconds for another server and the ten for a card.
    EXPECT_GE(now - lost, 1900ms);
    EXPECT_TRUE(playsOn("card"));
    // A server in between doesn't start the wait anew: the ten seconds count from the loss.
    EXPECT_GE(now - lost, 9900ms);
}

TEST_F(QKAudioIOTest, whoAsksForSoundDuringAnInterruptionGetsItAfterwards) {
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->refusals = 5;
    audio->alive = false;
    EXPECT_TRUE(until([this] { return !io.isPlaying(); }));
    // These requests come while no device is there. They must be remembered, but not lead to
    // starts of their own.
    io.becomeActive();
    io.fadeIn();
    audio->alive = true;
    EXPECT_TRUE(plays());
    EXPECT_EQ(audio->starts, 4);  // twice to see whether it calls, and twice for the sound
}

TEST_F(QKAudioIOTest, stopsInTheBackgroundUnlessItMayPlayThere) {
    io.set(QKAudioIO::kActive, true);
    ASSERT_TRUE(plays());
    io.enterBackground();
    // Playing in the background is allowed unless the setting below forbids it.
    EXPECT_TRUE(io.getBool(QKAudioIO::kActive));
    io.becomeActive();

    io.set(QKAudioIO::kAllowBackgroundMode, false);
    const auto bus = std::make_shared<QKAudiobus>(io);
    io.audioPluginAgents.add(bus);
    audio->otherProgram = true;
    // The bus learns in its poll() that a program has connected, so this must come before the
    // window goes.
    bus->poll();
    io.enterBackground();
    EXPECT_TRUE(io.getBool(QKAudioIO::kActive));  // somebody else listens
    audio->otherProgram = false;
    bus->poll();
    // With the last listener gone the reason to play in the background is gone too, and the poll
    // that notices it stops the sound.
    EXPECT_FALSE(io.getBool(QKAudioIO::kActive));
    io.becomeActive();
    EXPECT_TRUE(plays());

    audio->isServer = true;  // its ports are there while we are silent
    io.enterBackground();
    EXPECT_FALSE(io.getBool(QKAudioIO::kActive));
    audio->otherProgram = true;
    bus->poll();
    // The window is still in the background: the new listener alone brings the sound back.
    EXPECT_TRUE(plays()) << "another program has connected";
}

TEST_F(QKAudioIOTest, aDeviceThatReturnsInTheBackgroundStaysSilentUntilTheWindowIsBack) {
    io.set(QKAudioIO::kAllowBackgroundMode, false);
    io.set(QKAudioIO::kActive, true);
    ASSERT_TRUE(plays());
    audio->alive = false;
    // The loss has to be noticed before the window goes, so that the return of the device falls
    // into the time in the background.
    ASSERT_TRUE(until([this] { return !io.getBool(QKAudioIO::kActive); }));
    io.enterBackground();
    audio->alive = true;
    // The device could play again, but nobody sees the window and nobody listens.
    EXPECT_FALSE(until([this] { return io.isPlaying(); }, 5s));
    io.becomeActive();
    EXPECT_TRUE(plays());
}

TEST_F(QKAudioIOTest, aDeviceThatHangsWhenItIsClosedHoldsNothingUp) {
    io.fadeIn();
    ASSERT_TRUE(plays());
    audio->hangsAtClosing = true;
    io.set(QKAudioIO::kActive, false);
    // The call to stop has returned although closing hangs, and from then on no more sound is
    // asked for.
    EXPECT_FALSE(audio->play()) << "the player is left alone";
    audio->hangsAtClosing = false;
    io.set(QKAudioIO::kActive, true);
    EXPECT_TRUE(plays());
}

TEST_F(QKAudioIOTest, aServerThatHangsBlocksNobody) {
    audio->plugIn({{"server", "Server"}});
    audio->hang("server");
    io.set(QKAudioIO::kActive, true);
    EXPECT_TRUE(until([this] { return !told.empty(); }, 3000s));
    // One report, with the name of the server that doesn't answer.
    EXPECT_EQ(told, "failed: Server: It doesn't answer. ");
    audio->plugIn({{"server", "Server", false, kInterface}, {"fake", "Fake card"}});
    // The server ranks higher and still hangs, but the search goes past it to the next.
    EXPECT_TRUE(plays());
    EXPECT_EQ(io.trouble(), "");
    audio->hang("");
    // As soon as it answers it is preferred again, by its rank.
    EXPECT_TRUE(playsOn("server"));
}

TEST_F(QKAudioIOTest, whatIsChosenOvertakesASearchThatHangs) {
    audio->plugIn({{"server", "Server"}, {"fake", "Fake card"}});
    audio->hang("server");
    io.set(QKAudioIO::kActive, true);
    EXPECT_FALSE(until([this] { return io.isPlaying(); }, 1s));
    // The choice begins a search of its own and doesn't wait for the one that is stuck at the
    // server.
    io.preferDevice("fake");
    io.fadeIn();
    EXPECT_TRUE(until([this] { return io.isPlaying(); }, 3000s));
    // Lets the stuck call go before the fixture is destroyed.
    audio->hang("");
}

TEST_F(QKAudioIOTest, aRateThatDoesntFitIsReported) {
    audio->format.rateHz = 44101;
    io.set(QKAudioIO::kActive, true);
    EXPECT_FALSE(until([this] { return io.isPlaying(); }, 3s));
    // Told once, although the search is repeated during the 3 s.
    EXPECT_EQ(told, "failed: Fake card: Its sample rate doesn't fit. ");
    audio->format.rateHz = 44100;
    // The format is read anew at each try, so a corrected rate is enough, without another request.
    EXPECT_TRUE(plays());
}

}  // namespace
