/*
 * Follows the song picker from a missing music folder to a chosen file. The songs are prepared
 * elsewhere and moved in at once, then the test reads the lists by artist and by title and picks
 * one song from each.
 */
#include <gtest/gtest.h>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "media/ffmpegTool.h"
#include "screens/Scene.h"
#include "screens/music/CoverProvider.h"
#include "screens/music/SongImporterController.h"
#include "support/TempHome.h"

namespace fs = std::filesystem;

namespace {

// Headings are rows of the list like the songs, so they are among the texts and count in the row
// numbers.
QStringList textsOf(const ListModel& list) {
    QStringList texts;
    for (int row = 0; row < list.rowCount(); ++row) {
        texts += list.data(list.index(row), ListModel::TextRole).toString();
    }
    return texts;
}

}  // namespace

TEST(SongPicker, listsByLetterOpensGroupsAndFollowsTheFolder) {
    const fs::path music = tempHome.path / "Tunes";
    // Names a music folder that doesn't exist yet. The notice has to end with its path.
    ASSERT_TRUE(
        writeWhole(tempHome.path / "user-dirs.dirs", "XDG_MUSIC_DIR=\"" + music.string() + "\"\n"));
    Scene scene(R"(Item {
        id: root
        property var song
        width: 1280; height: 800
        SongPicker { visible: true; onPicked: (song) => root.song = song }
    })");
    auto& picker = *scene.root().findChild<SongImporterController*>();
    EXPECT_TRUE(QTest::qWaitFor([&] { return picker.notice().endsWith(music.c_str()); }));

    const fs::path made = cachePath() / "made";
    fs::create_directories(made);
    QImage red(40, 30, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save((made / "c.jpg").c_str()));
    makeSound(made / "a.mp3", "-i " + (made / "c.jpg").string() + " -map 0 -map 1 -c:v copy" +
                                  " -metadata title=apple -metadata artist=Émile");
    for (const char* name : {"12 bars.wav", "Zoo.wav", "Ähre.wav"}) {
        ASSERT_TRUE(writeWhole(made / name, ""));
    }
    // One rename brings the complete folder, so the picker can't read a song that is half written.
    fs::rename(made, music);
    ASSERT_TRUE(QTest::qWaitFor([&] { return picker.notice().isEmpty(); }, 20000));
    // The accent doesn't matter for the letter: Émile stands under E. The empty files name no
    // artist and share Unknown.
    EXPECT_EQ(textsOf(*picker.mainList()), (QStringList{"E", "Émile", "U", "Unknown"}));
    // The last part of the picture's address is the id that the provider takes.
    const QString cover = picker.mainList()->source()[0].items[0].picture.section('/', -1);
    EXPECT_GT(CoverProvider().requestImage(cover, nullptr, {56, 56}).pixelColor(28, 28).red(), 240);

    // Row 0 is the heading E, so row 1 is the artist. This opens a group and picks no song yet.
    picker.mainList()->select(1);
    EXPECT_EQ(picker.groupTitle(), "Émile");
    EXPECT_FALSE(scene.get("song").isValid());
    EXPECT_EQ(picker.groupList()->source()[0].items[0].detail, "0:03");
    picker.groupList()->select(0);
    EXPECT_EQ(scene.get("song").value<MusicItem>().file, music / "a.mp3");

    picker.showTab(0);
    EXPECT_FALSE(picker.isInGroup());
    EXPECT_EQ(textsOf(*picker.mainList()),
              (QStringList{"A", "Ähre", "apple", "Z", "Zoo", "#", "12 bars"}));
    // Rows 0 to 4 are A, Ähre, apple, Z and Zoo.
    picker.mainList()->select(4);
    EXPECT_EQ(scene.get("song").value<MusicItem>().file, music / "Zoo.wav");
}
