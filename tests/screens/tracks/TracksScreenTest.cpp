#include <gtest/gtest.h>

#include "app/MainController.h"
#include "app/tracks/RecorderController.h"
#include "audio/FakeAudio.h"
#include "core/events/PlayerNews.h"
#include "practice/stallDisk.h"
#include "practice/tracks/RecorderModel.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "support/TempHome.h"

namespace {

/// A Repeater's items are no children of any object.
QQuickItem* itemNamed(QQuickItem& root, const char* name) {
    if (root.objectName() == name) return &root;
    for (QQuickItem* child : root.childItems()) {
        if (QQuickItem* found = itemNamed(*child, name)) return found;
    }
    return nullptr;
}

}  // namespace

TEST(TracksScreen, oneTrackIsArmedAndItsButtonsWorkWithoutBlocks) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    RecorderController& tracks = *controller.tracks;
    Scene scene("TracksScreen { width: 1192; height: 736 }");
    const auto tap = [&](const char* name) {
        const QQuickItem* item = itemNamed(scene.root(), name);
        scene.tap(item->mapToScene(item->boundingRect().center()).toPoint());
    };
    tap("record");
    EXPECT_EQ(PlayerNews::sharedInstance().line(),
              "No track is armed. Tap R on the track to record.");
    tap("arm5");  // no dialog is in the way
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "");
    tap("arm7");
    tap("record");
    EXPECT_TRUE(tracks.isRecording());
    tap("arm2");
    tap("arm7");
    for (int track = 0; track < kTracks; ++track) {
        EXPECT_EQ(tracks.strip(track).isArmed(), track == 7);
    }
    tap("back");
    EXPECT_FALSE(tracks.isRunning());
    EXPECT_FALSE(tracks.isArmed());
    tap("play");
    EXPECT_TRUE(tracks.isRunning());
    tap("project");
    EXPECT_FALSE(tracks.isRunning());
}

TEST(TracksScreen, showsWorkThatBeganWithTheProgramOnceThePlayerIsThere) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    auto& model =
        dynamic_cast<RecorderModel&>(*controller.engine.graph().audioProcessorOfId("recorder"));
    for (const int firstScreen : {kChainScreen, kTracksScreen}) {
        SCOPED_TRACE(firstScreen);
        std::optional stall = stallDisk(model.writer);
        controller.tracks->files()->clearTrack(0);
        controller.content.switchToId(firstScreen);
        Scene scene("MainScreen { width: 1280; height: 800 }");
        const auto isShown = [&] {
            return find(*scene.view().contentItem(), "text", "Clearing") != nullptr;
        };
        giveTime(300);
        EXPECT_EQ(isShown(), firstScreen == kTracksScreen);
        controller.content.switchToId(kTracksScreen);
        EXPECT_TRUE(QTest::qWaitFor(isShown, 30000));
        stall.reset();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !isShown(); }, 30000));
    }
}

TEST(TracksScreen, drawsNothingWhileItStands) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    int frames = 0;
    Scene scene("TracksScreen { width: 732; height: 428 }");
    QObject::connect(scene.root().window(), &QQuickWindow::frameSwapped, &scene.root(),
                     [&] { ++frames; });
    controller.tracks->play();
    controller.tracks->back();
    controller.tracks->toggleArm(0);
    ASSERT_TRUE(QTest::qWaitFor([&] { return frames > 0; }, 30000));
    giveTime(300);
    frames = 0;
    giveTime(400);
    EXPECT_EQ(frames, 0);
}

TEST(TracksScreen, aTallWindowLeavesRoomForFingers) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    Scene scene("TracksScreen { width: 532; height: 972 }");
    for (const char* name : {"fader0", "fader7"}) {
        const QQuickItem* const fader = itemNamed(scene.root(), name);
        EXPECT_GE(fader->property("handleSize").toReal(), 30.0);
        EXPECT_GE(fader->height(), 200.0);
    }
}
