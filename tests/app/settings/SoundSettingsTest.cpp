/*
 * Tests the pane "Sound" together with a real AudioEngine, while FakeAudio stands for the sound
 * cards. A test changes the fake card or edits a row, drives engine and card by hand until the
 * wanted state is reached, and then reads the texts of the cells. No state arrives by itself:
 * without playUntil or a poll, the engine doesn't get to see the change.
 */
#include "app/settings/settingsMenu.h"

#include <gtest/gtest.h>

#include <thread>

#include "app/settings/QKSettingsController.h"
#include "audio/AudioEngine.h"
#include "audio/FakeAudio.h"
#include "support/TempHome.h"

namespace {

/// The pane Sound above an engine whose sound card the test plays.
class SoundSettingsTest : public testing::Test {
protected:
    SoundSettingsTest() {
        audio->plugIn({{"usb", "USB card"}, {"built-in", "Built-in card"}});
        // A constructor can't use ASSERT, which returns from its function, so a failed start
        // throws.
        if (!engine.start()) throw std::runtime_error("no engine");
        playUntil([this] { return engine.audioIO().isPlaying(); });
    }
    template <class Condition>
    void playUntil(Condition condition) {
        // At most 500 rounds of 5 ms, so a state that never comes fails after some 2.5 seconds
        // instead of hanging.
        for (int round = 0; round < 500 && !condition(); ++round) {
            engine.poll();
            audio->play();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        EXPECT_TRUE(condition());
    }
    // For a title that isn't shown this gives the number of cells, and at() in cell() then throws.
    std::size_t find(const std::string& title) const {
        const auto cells = pane.cells();
        return static_cast<std::size_t>(std::ranges::find(cells, title, &SettingsCell::title) -
                                        cells.begin());
    }
    SettingsCell cell(const std::string& title) const { return pane.cells().at(find(title)); }

    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    // The order of these members counts: each one is built from those above it and is destroyed
    // before them.
    AudioEngine engine{audio};
    PeriodicTick tick{engine};
    SettingsCode code = settingsMenu(engine, tick);
    QKSettingsController pane{"Sound", code};
};

}  // namespace

TEST_F(SoundSettingsTest, theSoundFollowsTheChosenCardAndLatency) {
    EXPECT_EQ(cell("Play on").choices,
              std::vector<std::string>({"Automatic", "USB card", "Built-in card"}));
    EXPECT_EQ(cell("Play on").choice, 0);
    EXPECT_EQ(cell("Play on").detail, "Playing on USB card at 44.1 kHz");
    // 256 frames at 44.1 kHz last 5.8 ms, and twelve such periods 69.7 ms. The 2.9 ms further down
    // are 128 frames.
    EXPECT_NE(cell("Ultra low latency").detail.find("now 5.8 ms"), std::string::npos);
    audio->periodsOfDelay = 12;  // a card that ran dry
    EXPECT_NE(cell("Ultra low latency").detail.find("now 69.7 ms"), std::string::npos);
    audio->periodsOfDelay = 1;

    {
        const RunningCard card(audio);  // the fade-out needs one that goes on
        pane.edit(cell("Play on").row, 2);
        pane.edit(cell("Ultra low latency").row, true);
    }
    playUntil([this] { return engine.audioIO().isPlaying(); });
    EXPECT_EQ(cell("Play on").detail, "Playing on Built-in card at 44.1 kHz");
    EXPECT_NE(cell("Ultra low latency").detail.find("now 2.9 ms"), std::string::npos);
}

TEST_F(SoundSettingsTest, aMicrophoneThatHowlsIsMutedAgain) {
    const auto isOffered = [this] { return find("Mute the microphone") < pane.cells().size(); };
    audio->route = {"MicrophoneBuiltIn", "Speaker"};
    playUntil([this] { return engine.mainModel().IsInputMuted(); });
    EXPECT_FALSE(isOffered());
    // The row to mute is offered only while the player has overruled the muting, and its tap ends
    // that.
    engine.mainModel().PlayAnyway();
    ASSERT_TRUE(isOffered());
    pane.tap(cell("Mute the microphone").row);
    EXPECT_TRUE(engine.mainModel().IsInputMuted());
    EXPECT_FALSE(isOffered());
}

TEST_F(SoundSettingsTest, aServerThatKeepsItsBufferIsNamed) {
    const auto namesIt = [this] {
        return cell("Ultra low latency").detail.find("keeps its own buffer of 23.2 ms") !=
               std::string::npos;
    };
    EXPECT_FALSE(namesIt());
    audio->isServer = true;
    audio->followsWish = false;
    // 1024 / 44100 s gives the 23.2 ms of the text.
    audio->format = {44100, 1024};
    audio->alive = false;  // and another comes
    // The engine has to notice the loss while the card is dead; only then does it open the new
    // one.
    engine.poll();
    audio->alive = true;
    playUntil(namesIt);
}
