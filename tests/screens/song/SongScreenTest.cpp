#include <gtest/gtest.h>

#include "app/MainController.h"
#include "app/song/VrillController.h"
#include "audio/FakeAudio.h"
#include "media/library/MusicItem.h"
#include "media/wav.h"
#include "screens/Scene.h"
#include "support/TempHome.h"

TEST(SongScreen, setsAndClearsItsLoopWhereTheSongStands) {
    MainController controller{std::make_shared<FakeAudio>()};
    ASSERT_TRUE(controller.start());
    VrillController& player = *controller.song;
    Scene scene("SongScreen { width: 1192; height: 736 }");
    const auto tap = [&](const char* name) {
        const auto* const key = scene.root().findChild<QQuickItem*>(name);
        scene.tap(key->mapToScene(key->boundingRect().center()).toPoint());
    };
    tap("from");
    EXPECT_LT(player.loopFrom(), 0.0);

    const std::filesystem::path file = cachePath() / "Evening.wav";
    ASSERT_TRUE(writeWav(file, {8000, {std::vector(100 * 8000, 0.0f)}}));
    player.loader()->importSong(MusicItem::read(file));
    ASSERT_TRUE(QTest::qWaitFor([&] { return player.isPlaying(); }, 30000));
    tap("play");
    EXPECT_FALSE(player.isPlaying());
    player.seek(0.25);
    tap("from");
    player.seek(0.75);
    tap("to");
    tap("loop");
    EXPECT_EQ(scene.root().findChild<QQuickItem*>("to")->property("text"), "to 1:15");
    EXPECT_EQ(player.restTime(), "−0:25");
    EXPECT_TRUE(player.model.getLoop().isOn);
    EXPECT_EQ(player.model.getLoop().start, 25 * 44100);
    tap("to");
    EXPECT_EQ(player.model.getLoop().end, 100 * 44100);

    player.model.loadSong({});
    EXPECT_LT(player.loopFrom(), 0.0);
    AppPreference::removeValueOf(kInitSong);
}
