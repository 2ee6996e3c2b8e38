/*
 * Drives a whole AudioEngine against a FakeAudio card. A thread of the fixture keeps the card
 * playing, while the test changes settings, cards or routes and calls poll() through until() until
 * the engine has followed. Settings and PlayerNews are shared by all tests in the process, so the
 * fixture empties both before each one. Much of it is about choices of sound: a new one is on
 * trial until it has been heard, then becomes the last good one, and a choice that stays silent is
 * replaced by that and the player is told.
 */
#include "audio/AudioEngine.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

#include "FakeAudio.h"
#include "audio/SoundChoice.h"
#include "buildPaths.h"
#include "core/SettingsFile.h"
#include "core/events/PlayerNews.h"
#include "dsp/sampleRate.h"
#include "support/TempHome.h"

namespace {

using namespace std::chrono_literals;

constexpr char kGraph[] = VOXARI_SOURCE_DIR "/resources/AudioGraph.xml";

/// An engine on a fake card, which plays on a thread of its own, mostly as fast as it can.
class AudioEngineTest : public testing::Test {
protected:
    AudioEngineTest() {
        // getMemberNames() returns a list of its own, so values can be removed while the loop
        // runs.
        for (const std::string& key : AppPreference::file().values().getMemberNames()) {
            AppPreference::removeValueOf(key);
        }
        while (isTold()) PlayerNews::sharedInstance().next();
        restartEngine();
    }
    ~AudioEngineTest() override {
        // The thread uses audio and pause, so it has to end before any member is destroyed. A
        // std::thread that is still joinable when it is destroyed would end the program.
        m_end = true;
        m_card.join();
    }

    void restartEngine() {
        // The old engine has to be gone before the new one is made, since both use the same card
        // and settings. Assigning alone would build the new one first.
        engine.reset();
        engine = std::make_unique<AudioEngine>(audio);
        // Fades of 10 ms keep the tests short, as a change of sound may have to wait for them.
        engine->audioIO().set({{QKAudioIO::kFadeInTime, 0.01}, {QKAudioIO::kFadeOutTime, 0.01}});
    }
    // Polls the engine on the test's own thread until the condition holds or the time is up. The
    // condition is looked at before the first poll, so one that already holds returns at once
    // without polling, and it is asked once more at the end, so it must bear being called again.
    template <class Condition>
    bool until(const Condition& isSo, std::chrono::seconds limit = 20s) {
        const auto end = std::chrono::steady_clock::now() + limit;
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            engine->poll();
            std::this_thread::sleep_for(1ms);
        }
        return isSo();
    }
    bool plays() {
        return until([this] { return engine->audioIO().isPlaying(); });
    }
    std::string device() const { return engine->audioIO().getStr(QKAudioIO::kDevice); }
    static bool isTold() { return !PlayerNews::sharedInstance().line().empty(); }
    void change(const char* key, bool on) {
        // Stored before it is announced, so that whoever hears of it already reads the new value.
        AppPreference::setBoolValue(on, key);
        AppPreference::announce(key);
    }

    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    std::unique_ptr<AudioEngine> engine;
    std::atomic<std::chrono::microseconds> pause = 100us;  // between two periods

private:
    std::atomic<bool> m_end = false;
    // Declared last, because the thread starts at once and needs audio, pause and m_end to exist
    // already.
    std::thread m_card{[this] {
        while (!m_end) {
            audio->play(0.25f);
            std::this_thread::sleep_for(pause.load());
        }
    }};
};

TEST_F(AudioEngineTest, theGuitarIsHeardThroughTheChain) {
    ASSERT_TRUE(engine->start(kGraph));
    engine->setVolume(1.0f);
    // The condition plays a period itself and then looks at the output. At full volume 0.25 must
    // come out almost unchanged, but only after the fade in, hence the wait.
    EXPECT_TRUE(until([this] { return audio->play(0.25f) && audio->output() > 0.2499f; }));
    engine->stop();
    EXPECT_FALSE(audio->play());
}

TEST_F(AudioEngineTest, qualityAndLatencyReachTheDeviceAndEveryEffect) {
    ASSERT_TRUE(engine->start(kGraph));
    engine->chain().InsertAllFx();
    ASSERT_TRUE(plays());
    EXPECT_EQ(audio->lastWish, (DeviceFormat{44100, 256}));
    change(kUltraLowLatency, true);
    ASSERT_TRUE(plays());
    EXPECT_EQ(audio->lastWish.frames, 128);
    EXPECT_EQ(engine->chain().format.bufferFrames, 128);
    change(kHighSoundQuality, false);
    ASSERT_TRUE(plays());
    // Without high quality the chain runs at 32000 Hz instead of 44100. The global rate, the
    // chain's format and the effects' own formats are separate copies, and each has to follow.
    EXPECT_EQ(g_sampleRate, 32000.0f);
    EXPECT_EQ(engine->chain().format.sampleRate, 32000);
    EXPECT_EQ(engine->chain().Fxs().At(0)->format.sampleRate, 32000);
    change(kHighSoundQuality, true);
}

TEST_F(AudioEngineTest, theRouteReachesTheChain) {
    // A built-in microphone beside a speaker would howl, so the input starts muted until
    // PlayAnyway() is called.
    audio->route = {"MicrophoneBuiltIn", "Speaker"};
    ASSERT_TRUE(engine->start(kGraph));
    ASSERT_TRUE(plays());
    EXPECT_TRUE(engine->mainModel().IsInputMuted());
    EXPECT_EQ(engine->chain().format.routeType, RouteClass::BuiltIn);
    engine->mainModel().PlayAnyway();
    EXPECT_FALSE(engine->mainModel().IsInputMuted());
    EXPECT_TRUE(until([this] { return audio->output() > 0.01f; })) << "the chain plays it";
    // Another card withdraws that consent: the input is muted again although nobody asked for it.
    audio->plugIn({{"other", "Other card", false, {.place = GuitarPlace::Interface}}});
    EXPECT_TRUE(until([this] { return engine->mainModel().IsInputMuted(); }));
    audio->isRecorded = true;
    engine->poll();
    EXPECT_TRUE(engine->mainModel().IsInputMuted()) << "the speaker plays all the same";
    // Being connected to another program isn't enough to open the input. The program must also
    // send us its sound, since one that only takes ours leaves the microphone as the source.
    audio->sendsSound = false;
    audio->otherProgram = true;
    ASSERT_TRUE(until([this] { return engine->chain().format.audiobusConnected; }));
    EXPECT_TRUE(engine->mainModel().IsInputMuted()) << "also for one that takes our sound";
    audio->sendsSound = true;
    EXPECT_TRUE(until([this] { return !engine->mainModel().IsInputMuted(); }));
    EXPECT_EQ(engine->chain().format.routeType, RouteClass::Usb);
    EXPECT_TRUE(engine->chain().format.audiobusConnected);
    audio->otherProgram = false;
    for (const char* output : {"Headphones", "Speaker"}) {
        audio->route.output = output;
        audio->hasNewRoute = true;
        // A single poll() instead of until(), because a route that has changed must take effect
        // without delay.
        engine->poll();
        EXPECT_EQ(engine->mainModel().IsInputMuted(), audio->route.output == "Speaker")
            << "at once";
    }
}

TEST_F(AudioEngineTest, aChoiceWithoutSoundIsTakenBack) {
    audio->plugIn({{"fake", "Fake card"}, {"other", "Other card"}});
    ASSERT_TRUE(engine->start(kGraph));
    ASSERT_TRUE(plays());
    SoundChoice{"other", true, true}.putIntoSettings();
    // This value appears once the choice has proved itself. Without the wait, the next choice
    // would have no "other" to fall back to.
    ASSERT_TRUE(until([this] { return !AppPreference::file().value("Main.GoodSound").isNull(); }));
    EXPECT_EQ(device(), "other");

    SoundChoice{"gone", true, true}.putIntoSettings();
    EXPECT_TRUE(until(isTold));
    EXPECT_EQ(SoundChoice::inSettings(), (SoundChoice{"other", true, true}));
    EXPECT_TRUE(until([this] { return device() == "other"; }));
}

TEST_F(AudioEngineTest, nothingHappensToADeviceThatStays) {
    audio->plugIn({{"other", "Other card"}, {"fake", "Fake card"}});
    ASSERT_TRUE(engine->start(kGraph));
    ASSERT_TRUE(plays());
    const int starts = audio->starts;
    for (const char* chosen : {"other", ""}) {
        SoundChoice{chosen, true, false}.putIntoSettings();
        // Each choice is still recorded as good, although both lead to the card that is already
        // playing and the number of starts may not grow.
        ASSERT_TRUE(until([] { return SoundTrial::lastGood() == SoundChoice::inSettings(); }));
    }
    EXPECT_EQ(audio->starts, starts);
}

TEST_F(AudioEngineTest, settingsCanBeChangedWhileAnotherCardStandsInForTheChosenOne) {
    const std::vector<DeviceInfo> both{{"fake", "Fake card"}, {"chosen", "Chosen card"}};
    audio->plugIn(both);
    ASSERT_TRUE(engine->start(kGraph));
    SoundChoice{"chosen", true, false}.putIntoSettings();
    const auto isGood = [] { return SoundTrial::lastGood() == SoundChoice::inSettings(); };
    ASSERT_TRUE(until(isGood));
    const auto standsIn = [this] { return device() == "fake" && engine->audioIO().isPlaying(); };
    audio->plugIn({both[0]});
    // The stream has to be seen to end before the card is alive again. If alive were set back at
    // once, the engine might never notice the loss and would have no reason to turn to the other
    // card.
    audio->alive = false;
    ASSERT_TRUE(until([this] { return !engine->audioIO().isPlaying(); }));
    audio->alive = true;
    ASSERT_TRUE(until(standsIn));
    EXPECT_EQ(engine->audioIO().trouble(), "The chosen sound card isn't there.");
    change(kUltraLowLatency, true);
    EXPECT_TRUE(until([&] { return isGood() || isTold(); }));
    EXPECT_EQ(SoundChoice::inSettings(), (SoundChoice{"chosen", true, true}));

    change(kHighSoundQuality, false);
    // The same must hold for a fresh engine, which finds the choice in the settings while the
    // chosen card is still away.
    restartEngine();
    ASSERT_TRUE(engine->start(kGraph));
    EXPECT_TRUE(until([&] { return isGood() || isTold(); }));
    EXPECT_EQ(SoundChoice::inSettings(), (SoundChoice{"chosen", false, true}));

    audio->plugIn(both);
    ASSERT_TRUE(until([this] { return device() == "chosen"; }));
    ASSERT_TRUE(plays());
    audio->silence("chosen");  // with what comes now
    change(kHighSoundQuality, true);
    EXPECT_TRUE(until(isTold));
    // Only the quality goes back, to the false that last worked with this card.
    EXPECT_FALSE(SoundChoice::inSettings().highQuality);
    change(kHighSoundQuality, true);
}

TEST_F(AudioEngineTest, aChoiceIsKeptWhenTheSilenceHasAnotherReason) {
    const std::vector<DeviceInfo> card{{"fake", "Fake card"}};
    for (const bool isPulledOut : {false, true}) {  // just after the change; or never plugged in
        SCOPED_TRACE(isPulledOut);
        AppPreference::setBoolValue(false, kUltraLowLatency);
        restartEngine();
        if (!isPulledOut) audio->plugIn({});
        ASSERT_TRUE(engine->start(kGraph));
        ASSERT_TRUE(isPulledOut ? plays()
                                : until([this] { return !engine->audioIO().trouble().empty(); }));
        change(kUltraLowLatency, true);
        audio->plugIn({});
        audio->alive = false;
        // Here the news must not come, so the full limit is always waited out. Two seconds instead
        // of twenty keep that bearable.
        EXPECT_FALSE(until(isTold, 2s));
        EXPECT_TRUE(SoundChoice::inSettings().ultraLowLatency);
        EXPECT_FALSE(SoundTrial::hasFailed(SoundChoice::inSettings())) << "if it ended now";
        audio->alive = true;
        audio->plugIn(card);
        EXPECT_TRUE(until([] { return SoundTrial::lastGood().ultraLowLatency; }));
        // Otherwise the second round would find the first round's good choice, with its low
        // latency, and the wait above would be over before anything was tried.
        AppPreference::removeValueOf("Main.GoodSound");
    }
}

TEST_F(AudioEngineTest, aChoiceJustBeforeClosingStays) {
    ASSERT_TRUE(engine->start(kGraph));
    ASSERT_TRUE(plays());
    // A period of 256 frames at 44100 Hz lasts 5.8 ms.
    pause = 6ms;  // as a real card
    // The long fade is in force while the change is made, so that the engine is closed with the
    // new choice hardly begun. A trial cut short in this way mustn't count as failed at the next
    // start.
    engine->audioIO().set(QKAudioIO::kFadeOutTime, 1.2);
    change(kUltraLowLatency, true);
    engine->audioIO().set(QKAudioIO::kFadeOutTime, 0.01);
    restartEngine();
    ASSERT_TRUE(engine->start(kGraph));
    EXPECT_FALSE(isTold());
    EXPECT_TRUE(AppPreference::boolValueOf(kUltraLowLatency, false));
}

TEST_F(AudioEngineTest, aChoiceThatTookTheProgramDownIsGoneAtTheNextStart) {
    // A trial that is begun and never ended is what a crashed program leaves behind. The next
    // start must find it, tell the player and go back to the defaults, although the setting itself
    // was stored.
    SoundTrial::begin({"", true, true});
    AppPreference::setBoolValue(true, kUltraLowLatency);
    ASSERT_TRUE(engine->start(kGraph));
    EXPECT_TRUE(isTold());
    EXPECT_EQ(SoundChoice::inSettings(), SoundChoice{});
}

TEST_F(AudioEngineTest, theVolumeIsBoundedAndRemembered) {
    ASSERT_TRUE(engine->start(kGraph));
    EXPECT_NEAR(engine->mainModel().renderBlock.outputLevelTargetDb, -8.91f, 0.01f);
    engine->setVolume(0.5f);
    EXPECT_NEAR(engine->mainModel().renderBlock.outputLevelTargetDb, -17.83f, 0.01f);
    // NaN fails every comparison and could slip through a plain check of bounds. It is ignored,
    // and 0.5 stays.
    engine->setVolume(std::nanf(""));
    EXPECT_EQ(engine->volume(), 0.5f);
    // Bounded to 1, which is 0 dB, and it is this bounded value that the next engine reads back.
    engine->setVolume(7.0f);
    EXPECT_EQ(engine->mainModel().renderBlock.outputLevelTargetDb, 0.0f);
    restartEngine();
    ASSERT_TRUE(engine->start(kGraph));
    EXPECT_EQ(engine->volume(), 1.0f);
}

TEST_F(AudioEngineTest, theVolumeIsStoredWhenItComesToRest) {
    ASSERT_TRUE(engine->start(kGraph));
    engine->setVolume(0.125f);
    // until() does the polling that storing needs. 0.125 is exact in binary, so it can be compared
    // with == after its way through the settings.
    EXPECT_TRUE(until([] { return AppPreference::floatValueOf("volume", 0.0f) == 0.125f; }));
}

TEST_F(AudioEngineTest, aBrokenDescriptionIsReported) {
    EXPECT_FALSE(engine->start("/nowhere/AudioGraph.xml"));
}

/// Most of what this finds shows under the thread sanitizer.
TEST_F(AudioEngineTest, settingsAndEditsFlyWhileItPlays) {
    ASSERT_TRUE(engine->start(kGraph));
    engine->chain().InsertAllFx();
    // A fixed seed gives the same order of draws in each run, though the threads still interleave
    // differently.
    std::mt19937 random(1);
    const auto any = [&random](int count) {
        return std::uniform_int_distribution(0, count - 1)(random);
    };
    CFxs& fxs = engine->chain().Fxs();
    const auto end = std::chrono::steady_clock::now() + 2s;
    for (int i = 0; std::chrono::steady_clock::now() < end; ++i) {
        engine->poll();
        // Draws 0 to 8, where 8 falls to the default. That one changes the sound's format, and
        // only in every 50th round, so that there is time to play in between.
        switch (any(9)) {
            case 0: engine->setVolume(0.1f * static_cast<float>(any(11))); break;
            case 1:
                engine->mainModel().renderBlock.setInputChannel(any(2) ? "Left" : "Right");
                break;
            case 2: engine->mainModel().renderBlock.outputMaxVolumeInDB(); break;
            case 3: fxs.Exchange(any(fxs.Count()), any(fxs.Count())); break;
            case 4: fxs.At(any(fxs.Count()))->ActivateFx(); break;
            case 5:
                fxs.At(any(fxs.Count()))->SetParameter(0, 0.1f * static_cast<float>(any(11)));
                break;
            case 6: audio->otherProgram = any(2); break;
            case 7: engine->mainModel().SetOutputMuted(any(2)); break;
            default:
                if (i % 50 == 0) change(any(2) ? kHighSoundQuality : kUltraLowLatency, any(2));
        }
    }
    EXPECT_TRUE(plays());
    // Whatever went on meanwhile, the playing thread must not have touched the heap.
    EXPECT_EQ(audio->heapUses, 0);
    change(kHighSoundQuality, true);
}

}  // namespace
