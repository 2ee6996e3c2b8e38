/*
 * Runs the main screen with a real controller on a fake sound card and operates it as a player
 * would, by taps and drags at window positions. Tests change the card, the controller or the queue
 * of news, then search the tree of items for a text. Sound trouble is reported with a delay and is
 * waited for, while most other effects are expected at once. The news queue is shared by the whole
 * process, so tests that give an answer drop it again.
 */
#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "app/looper/SamplerController.h"
#include "app/song/VrillController.h"
#include "audio/FakeAudio.h"
#include "core/events/PlayerNews.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "support/TempHome.h"

namespace {

// Long enough to be cut off in a narrow line, which is what the tests with this text look for.
constexpr char kLongNews[] =
    "This preset contains unsupported module(s). It may sound different from the original design.";

/// The whole application on a sound card that plays by itself.
class MainScreenTest : public testing::Test {
protected:
    // Called by each test rather than by the constructor, so that a test can first change the
    // card's route or tell news. It throws because a failed ASSERT in here would leave just this
    // helper and let the test go on without a scene.
    void start(QSize size) {
        if (!controller.start()) throw std::runtime_error("no engine");
        scene = std::make_unique<Scene>("MainScreen { anchors.fill: parent }", size);
    }
    /// A text that can be read somewhere in the window.
    bool shows(const QString& text) {
        // A part of the text is enough. Items without such a property give an empty string and
        // don't match.
        return find(*scene->view().contentItem(), [&](const QQuickItem& item) {
            return item.property("text").toString().contains(text);
        });
    }

    // Declared before the card and the controller, which are both built from it. The scene comes
    // last and is therefore destroyed first, while the controller its items use still exists.
    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    const RunningCard card{audio};
    MainController controller{audio};
    std::unique_ptr<Scene> scene;
};

TEST_F(MainScreenTest, theRailLeadsToEveryScreen) {
    start({1280, 800});
    // The entries of the rail are 100 pixels high and their ids skip 5: the tap for place 5 lands
    // at y = 550 and must lead to screen 6.
    const int ids[] = {0, 1, 2, 3, 4, 6, 7};
    for (int place = 0; place < 7; ++place) {
        scene->tap({44, 100 * place + 50});
        EXPECT_EQ(controller.content.current().id, ids[place]);
    }
    EXPECT_FALSE(shows("Settings"));  // the stage screen covers the rail
    controller.content.goBack();
    EXPECT_EQ(controller.content.current().id, kTunerScreen);
    EXPECT_TRUE(shows("Settings"));
}

TEST_F(MainScreenTest, theOutputFollowsFingersAndControllers) {
    start({800, 480});
    controller.volume.setOutputVolumeToValue(0.7f);
    // 81 pixels to the left must take the engine from 0.7 to below 0.4, which shows that the drag
    // reaches the sound and not just the display.
    scene->drag({721, 26}, {640, 26});
    EXPECT_LT(controller.engine.volume(), 0.4f);
    controller.volume.setOutputVolumeToValue(0.5f);
    // NAN is no volume and must not reach the text. The 0.5 before it gives the text a known
    // value.
    controller.volume.setOutputVolumeToValue(NAN);
    EXPECT_EQ(controller.volume.text(), "−17.8 dB");
}

TEST_F(MainScreenTest, aSmallWindowKeepsItsVolumeBesideTheSignOfTrouble) {
    // Set before the start, so that the first route the application meets is the built-in
    // microphone with the speaker.
    audio->route = {"MicrophoneBuiltIn", "Speaker"};
    start({800, 480});
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("muted"); }));
    controller.volume.setOutputVolumeToValue(0.7f);
    scene->drag({721, 26}, {640, 26}, 3);
    EXPECT_LT(controller.engine.volume(), 0.4f);
    EXPECT_FALSE(shows("howl"));
    // The drag beside it must not have opened the explanation. It takes a tap on the sign itself.
    scene->tap({590, 26});
    EXPECT_TRUE(QTest::qWaitFor([this] { return shows("howl"); }));
}

TEST_F(MainScreenTest, whatOnePresetLacksIsNotSaidOfTheNext) {
    start({1280, 800});
    // Loads a preset of two effects, of which Plexi is known. The key decides whether the second
    // one is missing: Future is, Overdrive is not.
    const auto load = [this](const std::string& key) {
        const auto preset =
            XmlDocument::parse(R"(<VoxariPreset><Fxs><Fx descriptor="Plexi"/><Fx descriptor=")" +
                               key + R"("/></Fxs></VoxariPreset>)");
        ASSERT_TRUE(controller.chain->loadPresetFromDocument(*preset));
    };
    load("Future");
    EXPECT_TRUE(shows("Missing here"));
    load("Overdrive");
    EXPECT_FALSE(shows("Missing here"));
}

TEST_F(MainScreenTest, theTopBarTellsWhatWasTurnedInAToolThatIsNotShown) {
    start({1280, 800});
    controller.looper->setLoopLevel(0.37);
    // The loop level is given as a fraction and shown in decibels, here 0.37 as −2.6 dB.
    EXPECT_TRUE(shows("Loop level") && shows("−2.6 dB"));
    // turnTo takes the position of the control and not the speed: 0.75 reads 1.50x. The newer
    // message takes the place of the loop level.
    controller.song->speed()->turnTo(0.75);
    EXPECT_TRUE(shows("1.50x"));
    EXPECT_FALSE(shows("Loop level"));
}

TEST_F(MainScreenTest, newsIsSaidOnceInTheTopBarOrOnTheStage) {
    tellPlayer("The settings file was damaged.");  // before there is a window
    start({800, 480});
    EXPECT_TRUE(shows("was damaged"));
    controller.content.switchToId(kLiveScreen);
    EXPECT_TRUE(shows("was damaged"));
    // Three equal lines count as one, and so does the settings line that is still on show. The
    // queue then holds two: next() brings the reverb line, and one tap on it leaves nothing.
    for (int i = 0; i < 3; ++i) tellPlayer("This amp has no reverb.");
    tellPlayer("The settings file was damaged.");
    EXPECT_FALSE(shows("no reverb")) << "one after the other";
    PlayerNews::sharedInstance().next();
    EXPECT_TRUE(shows("no reverb"));
    const QQuickItem* line = find(*scene->view().contentItem(), "text", "This amp has no reverb.");
    scene->tap(line->mapToScene({10, 10}).toPoint());
    EXPECT_FALSE(shows("no reverb"));
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "");
}

TEST_F(MainScreenTest, aWayBackSaysWhatItBringsAlsoBesideOtherNews) {
    constexpr char kWay[] = "Bring back the unsaved sound";
    for (const QSize size : {QSize(800, 480), QSize(1024, 640), QSize(1280, 800)}) {
        SCOPED_TRACE(size.width());
        // One window serves the three sizes. It is made in the first round and resized in the
        // others, so the layout has to follow a change too.
        if (!scene) start(size);
        scene->view().resize(size);
        // The callback gives up its own registration, so an empty offer further down proves that
        // the tap ran it. It may refer to offer because it runs after the initialisation is over.
        Registration offer = PlayerNews::sharedInstance().offer(kWay, [&] { offer.reset(); });
        ASSERT_TRUE(shows(kWay));
        answerPlayer(kLongNews);
        // The line needs a moment to get its new width before truncated can be judged.
        giveTime(50);
        const QQuickItem* line = find(*scene->view().contentItem(), "text", kLongNews);
        ASSERT_TRUE(line);
        EXPECT_FALSE(line->property("truncated").toBool()) << line->width();
        const QQuickItem* way = find(*scene->view().contentItem(), "text", kWay);
        scene->tap(way->mapToScene({20, 20}).toPoint());
        EXPECT_FALSE(offer);
        EXPECT_TRUE(shows(kLongNews));
        // Otherwise the next size would begin with this answer still in the bar.
        dropAnswer();
    }
}

TEST_F(MainScreenTest, newsIsReadToItsEndInTheSmallestWindow) {
    start({800, 480});
    answerPlayer(kLongNews);
    // The stage has its own place for news, so the same line is measured on both screens.
    for (const int screen : {kChainScreen, kLiveScreen}) {
        controller.content.switchToId(screen);
        ASSERT_TRUE(shows("original design"));
        giveTime(50);
        const QQuickItem* line = find(*scene->view().contentItem(), "text", kLongNews);
        EXPECT_FALSE(line->property("truncated").toBool()) << screen << " " << line->width();
    }
    dropAnswer();
}

TEST_F(MainScreenTest, aMessageOffersToViewItsWebPage) {
    start({1280, 800});
    PushMessage message{"News", "Five amps", {}};
    // The message itself is shown, but an address of a local file gets no button to view it. The
    // https address below does.
    message.additionalData["url"] = "file:///etc/passwd";
    controller.push.show(message);
    EXPECT_TRUE(shows("Five amps"));
    EXPECT_FALSE(shows("View"));
    message.additionalData["url"] = "https://example.org";
    controller.push.show(message);
    EXPECT_TRUE(shows("View"));
}

TEST_F(MainScreenTest, saysWhyThereIsNoSoundUntilThereIs) {
    audio->plugIn({});
    start({1280, 800});
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("Audio Session Failure"); }));
    EXPECT_TRUE(shows("No sound"));
    controller.content.switchToId(kLiveScreen);
    EXPECT_TRUE(shows("No sound"));
    audio->plugIn({{"usb", "A USB interface"}});
    // Both texts are looked for in one condition, since they need not vanish in the same moment.
    EXPECT_TRUE(
        QTest::qWaitFor([this] { return !shows("Audio Session Failure") && !shows("No sound"); }));
    EXPECT_TRUE(controller.engine.audioIO().isPlaying());
    audio->plugIn({});
    // The card now fails after it has worked, with the stage still on show. There the short sign
    // has to do, without the larger failure message.
    audio->alive = false;
    ASSERT_TRUE(QTest::qWaitFor([this] { return shows("No sound"); }));
    EXPECT_FALSE(shows("Audio Session Failure")) << "over the buttons of the stage";
}

}  // namespace
