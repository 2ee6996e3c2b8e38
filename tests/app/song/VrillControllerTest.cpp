/*
 * Plays through the life of a song in a full MainController: it is imported or opened by URL,
 * copied to the temporary folder, remembered in the preferences and loaded again at the next
 * start. Foot switch events, dials and a new sample rate act on the same player. Importing and
 * loading take their time, so the tests wait for them in the Qt event loop, up to kPatienceMs.
 * restart() stands for quitting and starting the program; what the new controller knows comes from
 * preferences and files.
 */
#include "app/song/VrillController.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "core/files/files.h"
#include "media/TempFolder.h"
#include "media/ffmpegTool.h"
#include "media/library/MusicItem.h"
#include "support/TempHome.h"

namespace fs = std::filesystem;

namespace {

constexpr int kPatienceMs = 30000;

class SongPlayerTest : public testing::Test {
protected:
    void SetUp() override { restart(); }
    // The stored song would otherwise be loaded by the next test's start.
    void TearDown() override { AppPreference::removeValueOf(kInitSong); }
    void restart() {
        app.reset();
        app.emplace(std::make_shared<FakeAudio>());
        ASSERT_TRUE(app->start());
    }
    // Fetched anew on each call, because restart() replaces the controller and with it the player
    // and its loader.
    VrillController& player() { return *app->song; }
    SongLoader& loader() { return *player().loader(); }

    fs::path song(const char* name) {
        // Ten seconds of one quiet channel: 441000 / 44100.
        EXPECT_TRUE(writeWav(music / name, {44100, {std::vector(441000, 0.1f)}}));
        return music / name;
    }
    void import(const fs::path& file) {
        loader().importSong(MusicItem::read(file));
        // The wait ends when the import has ended, whether it worked or failed; the tests look at
        // the outcome themselves.
        ASSERT_TRUE(QTest::qWaitFor([&] { return !loader().isImporting(); }, kPatienceMs));
    }
    bool comesToHave(const QString& name) {
        return QTest::qWaitFor([&] { return loader().name() == name; }, kPatienceMs);
    }
    static void fire(const std::string& event, int times = 1) {
        while (times-- > 0)
            EventManager::sharedInstance().fireEventDescriptor("VrillPlayer." + event);
    }

    const TempFolder music;
    std::optional<MainController> app;
};

}  // namespace

TEST_F(SongPlayerTest, footSwitchesWorkWithoutTheScreen) {
    QSignalSpy notes(&player(), &VrillController::noted);
    fire("TogglePlay");
    ASSERT_EQ(notes.size(), 1);
    EXPECT_EQ(notes[0][0], "Song not loaded yet");

    // Nine steps down end at 0.25, five up are back at 1.0, and the sixth gives 1.20.
    fire("Speed-", 9);
    EXPECT_EQ(player().model.speed(), 0.25f);
    fire("Speed+", 5);
    EXPECT_EQ(player().model.speed(), 1.0f);
    fire("Speed+");
    EXPECT_EQ(player().speed()->text(), "1.20x");
    fire("Volume+");
    EXPECT_EQ(player().volume()->text(), "0.6");
    fire("Pitch-");
    EXPECT_EQ(player().model.pitch(), -1.0f);
    // Near a semitone the pitch stays put although the dial moves: everything tried from 0.381 to
    // 0.419 is -1, while the dial keeps its exact value.
    for (const double value : {0.381, 0.419, 0.4}) {  // it rests at the semitone
        player().pitch()->turnTo(value);
        EXPECT_EQ(player().model.pitch(), -1.0f);
        EXPECT_EQ(player().pitch()->value(), value);
    }
    // By finger: a long turn ends at a whole semitone, and the next one is fine tuning.
    for (const auto& [turn, pitch] :
         {std::pair{0.053, 0.0f}, {0.1, 1.0f}, {0.04, 1.3f}, {-0.01, 1.1f}}) {
        // The hold pair marks one turn by finger, and each turn starts from the value the last one
        // left. The turns of 0.053 and 0.1 end on 0 and 1, the shorter ones of 0.04 and -0.01 on
        // tenths.
        player().pitch()->hold(true);
        player().pitch()->turnTo(player().pitch()->value() + turn);
        EXPECT_EQ(player().model.pitch(), pitch);
        player().pitch()->hold(false);
    }
    // The text has a true minus sign, not a hyphen, and -0.04 rounds to a plain "0" without any
    // sign.
    for (const auto& [pitch, text] : {std::pair{-1.0f, "−1"}, {-1.3f, "−1.3"}, {-0.04f, "0"}}) {
        player().model.setPitch(pitch);
        EXPECT_EQ(player().pitch()->text(), text);
    }

    std::vector<bool> lamp;
    const auto follower = EventManager::sharedInstance().registerCallbackHandler(
        [&](const Json::Value& state) { lamp.push_back(state.asBool()); },
        "VrillPlayer.TogglePlay");
    import(song("a.wav"));
    EXPECT_TRUE(lamp.back());
    fire("TogglePlay");
    EXPECT_FALSE(lamp.back() || player().isPlaying());
}

TEST_F(SongPlayerTest, aCopyGoesOnlyOnceItsSuccessorHasOpenedAlsoAfterARestart) {
    import(song("a.wav"));
    import(music / "a.wav");
    EXPECT_EQ(loader().name(), "a");
    restart();
    ASSERT_TRUE(comesToHave("a"));
    EXPECT_FALSE(player().isPlaying());

    QSignalSpy failures(&loader(), &SongLoader::failed);
    ASSERT_TRUE(writeWhole(music / "junk.mp3", "no sound"));
    // The first is no sound, the second doesn't exist and the third has a format that isn't
    // supported. None of them may replace the loaded song "a" or its copy.
    for (const char* name : {"junk.mp3", "gone.mp3", "a.mid"}) import(music / name);
    ASSERT_EQ(failures.size(), 3);
    EXPECT_EQ(failures[0][0], "Failed");
    EXPECT_EQ(failures[2][1], "Unsupported format");
    EXPECT_EQ(loader().name(), "a");
    EXPECT_FALSE(exists(tmpPath() / "junk.mp3"));
    EXPECT_TRUE(exists(tmpPath() / "a.wav"));

    restart();
    makeSound(music / "b.mp3");
    app->launchUrls.open(QUrl::fromLocalFile((music / "b.mp3").c_str()));
    ASSERT_TRUE(comesToHave("b"));
    EXPECT_TRUE(player().isPlaying());
    // Now that "b" has opened, the copy of "a" is no longer needed.
    EXPECT_FALSE(exists(tmpPath() / "a.wav"));
    // The player's own files are untouched: a.wav, junk.mp3 and b.mp3.
    EXPECT_EQ(namesIn(music / "").size(), 3u);
}

TEST_F(SongPlayerTest, ofASongWithoutItsEndTheRestPlaysAndThePlayerIsTold) {
    makeSound(music / "torn.mp3");
    fs::resize_file(music / "torn.mp3", fs::file_size(music / "torn.mp3") * 2 / 3);
    import(music / "torn.mp3");
    EXPECT_EQ(loader().name(), "torn");
    EXPECT_TRUE(player().isPlaying());
    EXPECT_NE(PlayerNews::sharedInstance().line().find("end of \"torn\""), std::string::npos);
    PlayerNews::sharedInstance().next();
    restart();
    ASSERT_TRUE(comesToHave("torn"));
    // The torn end is told at the import, not again at each start.
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "");
}

TEST_F(SongPlayerTest, aNewSampleRateKeepsPlaceAndFlags) {
    import(song("a.wav"));
    // An imported song starts by itself, so this call stops it, and it has to remain stopped after
    // the new format.
    player().playOrStop();
    player().seek(0.25);
    // Each end of the loop is set at the current position, so every seek must come before its
    // toggle.
    player().toggleLoopFrom();
    player().seek(0.75);
    player().toggleLoopTo();
    player().toggleLoop();
    player().seek(0.5);
    SystemParam format = player().model.format;
    format.sampleRate = 32000;
    player().model.PushFormat(format, kAllChanged);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !player().model.isLoading(); }, kPatienceMs));
    EXPECT_FALSE(player().isPlaying());
    EXPECT_TRUE(player().isLooping());
    EXPECT_NEAR(player().loopFrom(), 0.25, 1e-3);
    EXPECT_NEAR(player().loopTo(), 0.75, 1e-3);
    EXPECT_NEAR(player().position(), 0.5, 1e-3);
}

TEST_F(SongPlayerTest, aStoredSongOutsideTheTemporaryFolderStaysAndOneThatIsGoneIsNoFailure) {
    const fs::path own = song("own.wav");
    // This path begins with the temporary folder but leads out of it through "..", so comparing
    // the beginnings alone would take the player's own file for a copy and delete it at the next
    // import.
    AppPreference::setStringValue(tmpPath() / fs::relative(own, tmpPath()), kInitSong);
    // With this preference a restored song plays at once; without it, it only loads, as "a" does
    // above.
    AppPreference::setBoolValue(true, "Plugin.Vrill.PlaySongAfterInit");
    restart();
    ASSERT_TRUE(comesToHave("own"));
    EXPECT_TRUE(player().isPlaying());
    import(song("next.wav"));
    EXPECT_TRUE(exists(own));

    fs::remove(tmpPath() / "next.wav");
    restart();
    EXPECT_FALSE(player().hasSong() || player().model.isLoading());
}
