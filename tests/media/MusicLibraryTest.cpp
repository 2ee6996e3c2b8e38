#include "media/library/MusicLibrary.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "TempFolder.h"
#include "core/events/notifications.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "ffmpegTool.h"
#include "media/library/MediaLibrary.h"
#include "media/library/songImport.h"
#include "media/timeText.h"
#include "support/TempHome.h"

namespace fs = std::filesystem;

namespace {

using Texts = std::vector<std::string>;

template <class Things>
Texts titlesOf(const Things& things) {
    Texts titles;
    for (const auto& thing : things) titles.push_back(thing.title);
    return titles;
}

/// The clock of a file system ticks only every few milliseconds, so a new date isn't final.
void age(const fs::path& folder) {
    fs::last_write_time(folder, fs::last_write_time(folder) - std::chrono::seconds(1));
}

MusicItem itemAt(const fs::path& file, const std::string& title = "") {
    MusicItem item;
    item.file = file;
    item.title = title;
    return item;
}

}  // namespace

TEST(MusicLibrary, groupsByTagsAndKeepsThePlaylistsOrder) {
    const TempFolder folder;
    fs::create_directories(folder / "sub");
    const std::string album = " -metadata album=Dusk -metadata artist=Ann ";
    runTool("ffmpeg -v error -f lavfi -i color=s=16x16 -frames 1 " + (folder / "c.png").string());
    makeSound(folder / "a.MP3", "-i " + (folder / "c.png").string() + " -map 0 -map 1" + album +
                                    "-metadata title=Last -metadata track=10/10");
    makeSound(folder / "sub/b.m4a", album + "-metadata title=First -metadata track=2");
    makeSound(folder / "sub/c.ogg", "-metadata title=Ogg -metadata artist=Bo");
    makeSound(folder / "d.mp3", "-write_xing 0");
    fs::rename(folder / "d.mp3", folder / "no tags.mp3");
    const std::string list = "\xEF\xBB\xBF#EXTM3U\r\nsub\\b.m4a\r\nhttp://example.org/a.mp3\r\n" +
                             ("file://" + (folder / "no%20tags.mp3").string()) +
                             "\r\ngone.mp3\r\nsub/../a.MP3";
    ASSERT_TRUE(writeWhole(folder / "Set.m3u8", list));

    const MusicLibrary library = MusicLibrary::read(folder / "");
    ASSERT_EQ(titlesOf(library.songs), (Texts{"Last", "no tags", "First", "Ogg"}));
    for (const MusicItem& song : library.songs) {
        EXPECT_NEAR(song.playbackDuration, 3.01, 0.1) << song.title;
        EXPECT_EQ(song.hasArtwork, song.title == "Last");
    }
    EXPECT_EQ(MusicItem::artworkOf(folder / "a.MP3").substr(1, 3), "PNG");
    EXPECT_EQ(titlesOf(library.artists), (Texts{"Ann", "Bo", "Unknown"}));
    ASSERT_EQ(titlesOf(library.albums), (Texts{"Dusk", "Unknown"}));
    EXPECT_EQ(titlesOf(library.albums[0].items), (Texts{"First", "Last"}));
    ASSERT_EQ(titlesOf(library.playlists), Texts{"Set"});
    EXPECT_EQ(titlesOf(library.playlists[0].items), (Texts{"First", "no tags", "Last"}));
}

TEST(MusicLibrary, getsThroughCirclesPipesAndJunkAndNoticesChangesBelow) {
    const TempFolder folder;
    fs::create_directories(folder / "sub");
    fs::create_directory_symlink("..", folder / "sub/up");
    fs::create_symlink("circle.mp3", folder / "circle.mp3");
    ASSERT_EQ(mkfifo((folder / "pipe.wav").c_str(), 0600), 0);
    ASSERT_EQ(mkfifo((folder / "pipe.m3u").c_str(), 0600), 0);
    ASSERT_TRUE(writeWhole(folder / "empty.mp3", ""));
    makeSound(folder / "long.flac", "-metadata title=" + std::string(10000, 'x'));
    age(folder / "sub");

    MusicLibrary library = MusicLibrary::read(folder / "");
    EXPECT_EQ(titlesOf(library.songs), (Texts{"circle", "empty", std::string(400, 'x')}));
    EXPECT_FALSE(anyHasChanged(library.folders));
    ASSERT_TRUE(writeWhole(folder / "sub/new.mp3", ""));
    age(folder / "sub");
    EXPECT_TRUE(anyHasChanged(library.folders));
    EXPECT_FALSE(anyHasChanged(library.folders));
}

TEST(SongImport, refusesInWordsAndKeepsCopiesInTheTemporaryFolder) {
    const TempFolder folder;
    fs::create_symlink("nowhere", folder / "link.m4p");
    EXPECT_TRUE(checkImport(itemAt("a.AIF")));
    EXPECT_TRUE(checkImport(itemAt("a.opus")));
    EXPECT_EQ(checkImport(itemAt("a.mid")).error(), "Unsupported format");
    makeSound(folder / "open.m4p", "-f ipod");
    EXPECT_TRUE(checkImport(itemAt(folder / "open.m4p")));
    ASSERT_TRUE(writeWhole(folder / "shop.m4p", "encrypted"));
    EXPECT_NE(checkImport(itemAt(folder / "shop.m4p")).error().find("rights"), std::string::npos);
    EXPECT_NE(checkImport(itemAt(folder / "link.m4p")).error().find("cloud"), std::string::npos);

    const std::pair<std::string, std::string> kNames[] = {
        {"../../AC/DC", "..-..-AC-DC"},
        {"..", "Untitled"},
        {" ", "Untitled"},
        {std::string(199, 'x') + "ää", std::string(199, 'x')}};
    for (const auto& [title, name] : kNames) {
        EXPECT_EQ(exportPathOf(itemAt("a.AIF", title)), tmpPath() / (name + ".aiff"));
    }
}

TEST(MediaLibrary, keepsAListForEachFolderAndTellsOfChanges) {
    const TempFolder folder, other;
    fs::create_directories(folder / "sub");
    ASSERT_TRUE(writeWav(folder / "sub/a.wav", {8000, {std::vector(12000, 0.0f)}}));
    for (const char* name : {"b.WAV", "wav"}) ASSERT_TRUE(writeWhole(folder / name, "text"));
    age(folder / "");
    EXPECT_EQ(MediaLibrary::songListOfPath(folder / "").size(), 4u);
    EXPECT_TRUE(MediaLibrary::songListOfPath(other / "").empty());
    const auto songs = MediaLibrary::songListOfExtensions({"wav"}, folder / "");
    ASSERT_EQ(songs.size(), 1u);
    EXPECT_EQ(songs[0].localPath, "sub/a.wav");
    EXPECT_DOUBLE_EQ(songs[0].timeDuration, 1.5);

    int told = 0;
    const auto listener = observeNotification(
        kSongListChanged, [&](const Notification& news) { told += news.sender == folder / ""; });
    MediaLibrary::checkChangeImmedately();  // the first always counts
    MediaLibrary::checkChangeImmedately();
    EXPECT_EQ(told, 1);
    for (const char* name : {"wav", "b.WAV"}) {  // within one tick
        fs::remove(folder / name);
        MediaLibrary::checkChangeImmedately();
    }
    EXPECT_EQ(told, 3);
    EXPECT_EQ(MediaLibrary::songListOfPath(folder / "").size(), 2u);
    fs::last_write_time(folder / "", fs::file_time_type::clock::now() + std::chrono::hours(1));
    for (int i = 0; i < 3; ++i) MediaLibrary::checkChangeImmedately();
    EXPECT_EQ(told, 4) << "after the clock was set back";
}

TEST(TimeText, showsHoursOnlyWhereThereAreAny) {
    EXPECT_EQ(qk_stringWithSeconds(75), "1:15");
    EXPECT_EQ(qk_stringWithSeconds(3599), "59:59");
    EXPECT_EQ(qk_stringWithSeconds(3600), "01:00:00");
}
