#include "app/presets/PresetsTest.h"
#include "screens/Scene.h"

namespace {

/// The screens as fingers meet them beside the rail of a large window.
class PresetScreensTest : public PresetsTest {
protected:
    void show(const char* body) {
        scene.emplace(body, QSize(1192, 736));
        QTest::qWait(100);
    }
    /// The middle of a place among all 32.
    static QPoint place(int slot) { return {106 + slot % 4 * 230, 128 + slot / 4 * 79}; }
    static QPoint mark(int slot) { return place(slot) + QPoint(104, 0); }

    std::optional<Scene> scene;
};

}  // namespace

TEST_F(PresetScreensTest, theStripPlaysAndTurnsPages) {
    show("PresetStrip { width: 1192 }");
    scene->tap({560, 56});  // 1B
    EXPECT_EQ(presets->focused(), 1);
    scene->tap({1000, 56});  // 1D, empty
    EXPECT_EQ(presets->focused(), 1);
    scene->tap({1148, 56});
    EXPECT_EQ(presets->page(), 1);
    scene->tap({300, 56});  // 2A
    EXPECT_EQ(presets->focused(), 4);
    scene->drag({300, 56}, {900, 60});  // a swipe back
    QTest::qWait(1500);
    EXPECT_EQ(presets->page(), 0);
    EXPECT_EQ(presets->focused(), 4);
}

TEST_F(PresetScreensTest, placesAreMarkedAndDragged) {
    show("PresetsScreen { width: 1192; height: 736 }");
    const Files before = filesOf("Bank 1");
    scene->tap(mark(0));
    scene->tap(mark(5));
    scene->tap(mark(3));  // empty
    scene->tap(mark(0));
    EXPECT_EQ(scene->get("marked").toList(), QVariantList{5});
    EXPECT_EQ(presets->focused(), -1);
    scene->tap(place(2));
    EXPECT_EQ(presets->focused(), 2);

    scene->drag(place(9), place(1));
    EXPECT_EQ(filesOf("Bank 1").at(1), before.at(9));
    EXPECT_EQ(filesOf("Bank 1").at(2), before.at(1));
    EXPECT_EQ(presets->focused(), 3);
    scene->tap({570, 44});  // the third tab
    EXPECT_EQ(presets->bank(), "Bank 2");
}
