/*
 * Operates the metronome's chip and panel by taps, keys and events, and reads the result from the
 * metronome itself. The fixture shows the chip without the rest of the top bar, at a fixed place,
 * so that window positions can stand for the controls. The event manager plays the part of pedals,
 * which take another path than fingers: a lock stops the one and not the other.
 */
#include <gtest/gtest.h>

#include "app/MainController.h"
#include "app/looper/SamplerController.h"
#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "screens/Scene.h"
#include "support/TempHome.h"

namespace {

/// The metronome of the top bar, alone in a window.
class MetronomeScreenTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(controller.start());
        // Dialogs get this item as their host, as there is no main window here to take them. say()
        // lets a test open one from C++.
        scene = std::make_unique<Scene>(
            "Item { width: 1280; height: 800\n"
            "Component.onCompleted: Dialogs.host = this\n"
            "function say() { Dialogs.alert('Not saved', 'The disk is full.') }\n"
            "MetronomeChip { x: 680; y: 6 } }");
    }
    CMetronomeImpl& metronome() { return controller.practice->metronome; }

    MainController controller{std::make_shared<FakeAudio>()};
    std::unique_ptr<Scene> scene;
};

// Window positions that hold for a chip at 680, 6. Whoever moves the chip or changes the panel's
// layout has to measure them again.
constexpr QPoint kPlay{710, 32}, kTempo{765, 32};
// In the panel.
constexpr QPoint kPower{646, 162}, kTap{1166, 162}, kThirdLight{1038, 134}, kThreeBeats{786, 420},
    kDrums{848, 498};

}  // namespace

TEST_F(MetronomeScreenTest, thePanelReachesAllOfIt) {
    scene->tap(kTempo);
    // The panel has to be open and laid out before a tap can meet its controls.
    giveTime(50);
    scene->tap(kPower);
    EXPECT_TRUE(metronome().isActive());
    scene->tap(kThirdLight);
    // Positions count from zero, so the third light is beat 2.
    EXPECT_EQ(metronome().getBeatPosition(), 2.0f);
    scene->tap(kThreeBeats);
    EXPECT_EQ(metronome().getBeatsPerMeasure(), 3);
    scene->tap(kDrums);
    EXPECT_EQ(metronome().getSoundPreset(), 1);
    scene->drag({906, 300}, {906 - 160, 300}, 60);  // 16 pixels for each beat per minute
    // Dragging to the left raises the tempo. 160 pixels are worth 10 beats, from 60 to at most 70;
    // 65 leaves room for the pixels that pass before a drag is recognised.
    EXPECT_GE(metronome().getTempo(), 65.0f);
    scene->tap(kPower);
    EXPECT_FALSE(metronome().isActive());
    EXPECT_EQ(metronome().getBeatPosition(), 0.0f);
}

TEST_F(MetronomeScreenTest, tapsGiveTheTempoOfTheWholeTree) {
    EventManager& events = EventManager::sharedInstance();
    // Away from the start, so that the return to 0 after the second tap can be seen.
    metronome().setBeatPosition(2.0f);
    // One timer starts before the first tap and is read after the second, the other starts after
    // the first and is read before the second. The true interval lies between them, however slow
    // the machine is. At 300 ms the tempo is near 60 / 0.3 = 200.
    QElapsedTimer longest, shortest;  // between the taps
    longest.start();
    events.fireEventDescriptor("Metronome.TapTempo");
    shortest.start();
    QTest::qWait(300);
    // A single tap gives no interval, so the tempo is unchanged.
    EXPECT_EQ(metronome().getTempo(), 60.0f);
    const double highest = 60e9 / static_cast<double>(shortest.nsecsElapsed());
    events.fireEventDescriptor("Metronome.TapTempo");
    const double lowest = 60e9 / static_cast<double>(longest.nsecsElapsed());
    const float tapped = metronome().getTempo();
    EXPECT_GT(tapped, lowest - 0.01);
    EXPECT_LT(tapped, highest + 0.01);
    EXPECT_EQ(metronome().getBeatPosition(), 0.0f);
    EXPECT_EQ(controller.engine.chain().format.tempo, tapped);
    // The interval is close to zero here, and such a tap must leave the tempo alone.
    events.fireEventDescriptor("Metronome.TapTempo");  // faster than any tempo
    EXPECT_EQ(metronome().getTempo(), tapped);
}

TEST_F(MetronomeScreenTest, aLockKeepsFingersOutButNotPedals) {
    metronome().lockWithText(L"Stop the looper to change tempo and beats.");
    scene->tap(kPlay);
    EXPECT_FALSE(metronome().isActive());
    // The refused tap tells the player why, with the text given to the lock.
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "Stop the looper to change tempo and beats.");
    metronome().unlock();
    // Null until the follower is called, so true at the end shows that the event was passed on
    // with the new state.
    Json::Value state;
    const auto follower = EventManager::sharedInstance().registerCallbackHandler(
        [&](const Json::Value& now) { state = now; }, "Metronome.Toggle");
    metronome().lockWithText(L"Stop the looper to change tempo and beats.");
    EventManager::sharedInstance().fireEventDescriptor("Metronome.Toggle");
    EXPECT_TRUE(metronome().isActive());
    EXPECT_EQ(state, Json::Value(true));
}

TEST_F(MetronomeScreenTest, theOpenPanelFollowsItsChipAndGivesWayToTheLooper) {
    scene->tap(kTempo);
    giveTime(50);
    const auto* panel = scene->root().findChild<QObject*>("metronomePanel");
    ASSERT_TRUE(panel);
    const QRectF before = panel->property("anchorRect").toRectF();
    scene->root().setX(100);  // as the top bar moves when the window changes size
    EXPECT_EQ(panel->property("anchorRect").toRectF(), before.translated(100, 0));
    controller.looper->record();
    // From here on panel may point to an item that is gone, so the search starts anew each time.
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return !scene->root().findChild<QObject*>("metronomePanel"); }));
}

TEST_F(MetronomeScreenTest, theKeyboardGoesOnWhereItWasBeforeAPanelOrADialog) {
    QQuickView& view = scene->view();
    QTest::keyClick(&view, Qt::Key_Tab);
    const QQuickItem* chip = view.activeFocusItem();
    for (const bool isDialog : {false, true}) {
        // Space opens the panel in the first round, say() the dialog in the second. The cast gives
        // both branches the type void.
        isDialog ? void(QMetaObject::invokeMethod(&scene->root(), "say"))
                 : QTest::keyClick(&view, Qt::Key_Space);
        ASSERT_TRUE(QTest::qWaitFor([&] { return view.activeFocusItem() != chip; }));
        QTest::keyClick(&view, Qt::Key_Escape);
        EXPECT_TRUE(QTest::qWaitFor([&] { return view.activeFocusItem() == chip; }, 1000));
    }
}
