/*
 * Works a list by touch alone: choosing, moving, deleting and searching. The ListModel belongs to
 * the fixture and outlives the scene that shows it. Taps go to fixed places in the window, and the
 * result is read from the model's rows.
 */
#include "app/ListModel.h"
#include "screens/Scene.h"

namespace {

constexpr char kList[] = R"(ItemList { anchors.fill: parent; list: theList })";

/// Three songs, then three more, in a window of 600 x 600.
class ItemListTest : public testing::Test {
protected:
    ItemListTest() {
        list.allowRemoving = list.allowMoving = true;
        list.sectionHeaderType = ListModel::Show::Always;
        list.loadTable(
            {{{{"1", "Metro", "3:12", "song", "check"}, {"2", "Rock"}, {"3", "Hard Rock"}}, "New"},
             {{{"4", "Blues"}, {"5", "Folk"}, {"6", "Swing"}}, "Old"}});
    }
    // Section headers are rows of the model too, so "New" and "Old" appear among the songs.
    QString texts() const {
        QStringList texts;
        for (int row = 0; row < list.rowCount(); ++row) {
            texts += list.data(list.index(row), ListModel::TextRole).toString();
        }
        return texts.join('|');
    }
    ListModel list;
};

}  // namespace

TEST_F(ItemListTest, fingersChooseFindDeleteAndMove) {
    QString chosen;
    list.didSelectObject = [&chosen](const ListItem& item) { chosen = item.id; };
    Scene scene(kList, {600, 600}, {{"theList", QVariant::fromValue(&list)}});
    // Below the search field: a header of 52, rows of 62.
    const auto row = [](int n) { return 64 + 52 + 62 * n + 31; };
    scene.tap({200, row(1)});
    EXPECT_EQ(chosen, "2");

    scene.tap({560, 28});  // "Edit"
    // Dropped at 229, which is 20 past the middle of Rock, so Metro comes to stand below it.
    scene.drag({565, row(0)}, {565, row(1) + 20});
    EXPECT_EQ(texts(), "New|Rock|Metro|Hard Rock|Old|Blues|Folk|Swing");
    giveTime(50);
    // Rock is now the top row, and this tap deletes it.
    scene.tap({500, row(0)});
    EXPECT_EQ(texts(), "New|Metro|Hard Rock|Old|Blues|Folk|Swing");

    scene.tap({100, 28});
    for (const char key : {'r', 'o'}) QTest::keyClick(&scene.view(), key);
    // "ro" finds Hard Rock by the start of a word, whatever the case. Metro has the same letters
    // inside a word and is left out.
    EXPECT_EQ(texts(), "Hard Rock");
}
