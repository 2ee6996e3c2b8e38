/*
 * Drives the looper screen in a window of 732 by 428 on a started controller with a fake sound
 * card. One test puts an unusable take on the disk before the controller starts and reads the
 * state line. The other mixes taps on items, found by their object names, with calls on the
 * controller, and checks that both sides agree.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>

#include "app/MainController.h"
#include "app/looper/SamplerController.h"
#include "audio/FakeAudio.h"
#include "core/AppPreference.h"
#include "core/files/files.h"
#include "practice/looper/takeFiles.h"
#include "screens/Scene.h"
#include "support/TempHome.h"

TEST(LooperScreen, aDamagedLoopIsNotShownAsNone) {
    ASSERT_TRUE(writeWhole(takePath(), "damaged"));
    {
        // This inner scope ends the scene and the controller before the file is removed below, so
        // that the next test starts without a take.
        MainController controller{std::make_shared<FakeAudio>()};
        ASSERT_TRUE(controller.start());
        Scene scene("LooperScreen { width: 732; height: 428 }");
        const auto* const state = scene.root().findChild<QObject*>("state");
        EXPECT_EQ(state->property("text"), "Unreadable");
    }
    remove(takePath());
}

TEST(LooperScreen, stepperAndPanesRestWhileItRecords) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    SamplerController& looper = *controller.looper;
    Scene scene("LooperScreen { width: 732; height: 428 }");
    const auto key = [&](const char* name) { return scene.root().findChild<QQuickItem*>(name); };
    const auto tap = [&](const char* name) {
        scene.tap(key(name)->mapToScene(key(name)->boundingRect().center()).toPoint());
    };
    tap("moreBars");  // means nothing where the player stops the recording
    EXPECT_EQ(looper.barsToRecord(), 8);
    // The number is stored before it is announced, so that whoever hears the announcement reads 2
    // and not the old mode.
    AppPreference::setIntValue(2, "SamplerLengthMode");
    AppPreference::announce("SamplerLengthMode");
    tap("moreBars");
    tap("import");
    auto* const pane = scene.root().findChild<QObject*>("pane");
    EXPECT_TRUE(pane->property("visible").toBool());
    looper.record();  // as a foot switch does
    EXPECT_FALSE(pane->property("visible").toBool());
    EXPECT_TRUE(looper.isRecording());
    EXPECT_FALSE(key("import")->isEnabled());
    tap("moreBars");
    // In the first mode the tap left 8. In mode 2 the tap before recording made it 9, and the tap
    // during recording added nothing.
    EXPECT_EQ(looper.barsToRecord(), 9);
    tap("stop");
    EXPECT_TRUE(QTest::qWaitFor([&] { return key("import")->isEnabled(); }, 30000));

    QSignalSpy frames(&scene.view(), &QQuickWindow::afterAnimating);
    // wait gives false when 400 ms pass without a frame, so one such quiet stretch within 30
    // seconds is enough.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !frames.wait(400); }, 30000));  // it comes to rest
}
