#include "app/LaunchUrls.h"

#include <gtest/gtest.h>

#include <QTest>

#include "core/AppPreference.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "media/ffmpegTool.h"
#include "media/library/songImport.h"
#include "support/TempHome.h"

TEST(LaunchUrls, copiesSongsAndRefusesWhatIsNotOurs) {
    const std::filesystem::path folder = cachePath() / "someone else's";
    std::filesystem::create_directories(folder);
    for (const char* name : {"Blues in A.MP3", "ballad.m4a", "take.wav"}) {
        const auto made = (cachePath() / "made").replace_extension(fileExt(name));
        makeSound(made);
        std::filesystem::rename(made, folder / name);
    }
    ASSERT_TRUE(writeWhole(folder / "text.mp3", "no sound"));
    struct Case {
        QString url;
        bool taken;
        const char* song;  // in the settings afterwards
    };
    const QString there = QUrl::fromLocalFile(QString::fromStdString(folder)).toString() + "/";
    const Case cases[] = {
        {there + "Blues in A.MP3", true, "Blues in A.MP3"},
        {there + "take.wav", true, "take.wav"},
        {there + "notes.txt", false, "take.wav"},
        {there + "gone.mp3", true, "take.wav"},
        {there + "text.mp3", true, "take.wav"},
        {there + "ballad.m4a", true, "ballad.m4a"},
        {"dedevezi-spotify://login", true, "ballad.m4a"},
        {"https://example.org/a.mp3", false, "ballad.m4a"},
    };
    int told = 0;
    const auto listener = observeNotification(kLoadSong, [&told](const Notification&) { ++told; });
    int refused = 0;
    const auto notes = observeNotification(kFileRefused, [&](const Notification&) { ++refused; });
    ContentSwitcher content;
    LaunchUrls urls(content);
    for (const Case& one : cases) {
        SCOPED_TRACE(one.url.toStdString());
        const int answers = told + refused + one.url.startsWith("file");
        EXPECT_EQ(urls.open(QUrl(one.url)), one.taken);
        ASSERT_TRUE(QTest::qWaitFor([&] { return told + refused == answers; }, 30000));
        const std::filesystem::path song =
            AppPreference::stringValueOf("Plugin.Vrill.InitSong", "");
        EXPECT_EQ(song.filename(), one.song);
        EXPECT_TRUE(std::filesystem::exists(song));
    }
    EXPECT_EQ(told, 3);
    EXPECT_EQ(refused, 3);
    EXPECT_EQ(content.current().id, kSongScreen);
    EXPECT_TRUE(std::filesystem::exists(folder / "Blues in A.MP3"));  // still the player's
}
