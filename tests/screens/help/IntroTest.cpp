/*
 * Plays the intro and the tutorial in a real scene and leaves them by keys and swipes. The view is
 * one shared object that outlives a test, while IntroLayer in the scene shows what it plays. So
 * each test starts something through the view, sends input to the scene, and reads the outcome
 * from the view, the scene or the stored preference.
 */
#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "core/AppPreference.h"
#include "screens/Scene.h"
#include "screens/help/QKIntroView.h"
#include "support/TempHome.h"

namespace {

// Starts the controller before the scene is built on it. The scene is declared last and is
// therefore destroyed first.
class IntroTest : public testing::Test {
protected:
    IntroTest() {
        // An ASSERT can't be used in a constructor; the exception fails the test before a scene is
        // made.
        if (!controller.start()) throw std::runtime_error("no engine");
        scene.emplace("IntroLayer { anchors.fill: parent }", QSize(800, 480));
    }
    // The view is shared, so an intro left playing would reach into the next test.
    ~IntroTest() override { view.stopIntro(); }
    bool isPlaying() const { return view.property("playing").toBool(); }

    MainController controller{std::make_shared<FakeAudio>()};
    QKIntroView& view = QKIntroView::sharedView();
    std::optional<Scene> scene;
};

}  // namespace

TEST_F(IntroTest, theTutorialEndsAfterItsLastPageAndNotBefore) {
    AppPreference::setIntValue(0, "TutorialVersion");
    view.showTutorialView("tutorial-playlist");
    // Going back from the first page must do nothing, or five steps forward wouldn't reach the
    // end.
    QTest::keyClick(&scene->view(), Qt::Key_Left);
    for (int page = 0; page < 5; ++page) {
        // Read before the key is sent: the version is still 0 on the fifth page, and the fifth
        // Right makes it 1.
        EXPECT_EQ(AppPreference::intValueOf("TutorialVersion", -1), 0) << page;
        QTest::keyClick(&scene->view(), Qt::Key_Right);
    }
    EXPECT_EQ(AppPreference::intValueOf("TutorialVersion", -1), 1);
    EXPECT_TRUE(QTest::qWaitFor([this] { return !scene->get("active").toBool(); }));
}

TEST_F(IntroTest, aDialogAboveThePagesHasTheKeysUntilItCloses) {
    // Replaces the fixture's scene, since here the layer needs a host for dialogs beside it.
    scene.emplace(R"(Item {
        id: root
        property var dialog
        function tell() { Dialogs.host = root; dialog = Dialogs.alert("No sound", "") }
        readonly property bool isTold: dialog?.visible ?? false
        width: 800; height: 480
        IntroLayer { anchors.fill: parent }
    })");
    view.playIntro(*parseJson(R"([{"title": "Only"}])"), {}, {});
    QMetaObject::invokeMethod(&scene->root(), "tell");
    giveTime(50);
    ASSERT_TRUE(scene->get("isTold").toBool());
    // Return would also serve the intro, whose one page is its last: if the key got through to it,
    // isPlaying() would be false below.
    QTest::keyClick(&scene->view(), Qt::Key_Return);
    EXPECT_FALSE(scene->get("isTold").toBool());
    EXPECT_TRUE(isPlaying());

    giveTime(50);
    QTest::keyClick(&scene->view(), Qt::Key_Right);
    EXPECT_FALSE(isPlaying());
}

TEST_F(IntroTest, whatIsNoPageIsSkippedAndASwipePastTheLastEnds) {
    int finished = 0;
    view.showTutorialView("no-such-playlist");
    // None of the three entries makes a page, so nothing plays. The callback isn't called either:
    // the count below is still 0.
    view.playIntro(*parseJson("[7, {}, null]"), {}, [&finished] { ++finished; });
    EXPECT_FALSE(isPlaying());

    view.playIntro(*parseJson(R"([7, {"title": "Only", "text": "page"}])"), {},
                   [&finished] { ++finished; });
    EXPECT_EQ(view.property("pages").toList().size(), 1);
    giveTime(100);
    // A swipe to the right asks for the page before the first, which must not end the intro; the
    // one to the left goes past the last and does.
    scene->drag({200, 200}, {650, 200});
    EXPECT_EQ(finished, 0);
    giveTime(600);
    scene->drag({650, 200}, {200, 200});
    EXPECT_EQ(finished, 1);
}
