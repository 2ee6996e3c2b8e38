#include "app/presets/PresetsTest.h"
#include "screens/Scene.h"
#include "screens/findItem.h"

namespace {

/// The screens as fingers meet them beside the rail of a large window.
class PresetScreensTest : public PresetsTest {
protected:
    void show(const char* body) {
        scene.emplace(body, QSize(1192, 736));
        giveTime(100);
    }
    /// The middle of a place among all 32.
    static QPoint place(int slot) { return {106 + slot % 4 * 230, 128 + slot / 4 * 79}; }
    void carry(int from, int to, int restMs) {
        scene->press(place(from));
        QTest::qWait(restMs);
        for (int step = 1; step <= 10; ++step) {
            scene->move(place(from) + (place(to) - place(from)) * step / 10);
        }
        scene->release(place(to));
        giveTime(450);  // the places that have just moved can't be pressed
    }
    void openForm(int slot) {
        scene->press(place(slot));
        giveTime(650);
        scene->release(place(slot));
        giveTime(100);
    }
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
    giveTime(1500);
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

    scene->drag(place(9), place(1), 8);
    EXPECT_TRUE(filesOf("Bank 1") == before) << "only a place that was held is lifted";
    carry(9, 1, 350);
    EXPECT_EQ(filesOf("Bank 1").at(1), before.at(9));
    EXPECT_EQ(filesOf("Bank 1").at(2), before.at(1));
    EXPECT_EQ(presets->focused(), 3);
    carry(3 + 4, 0, 700);  // an empty one makes a gap, also after a long rest
    EXPECT_FALSE(presets->places()->exists(0));
    EXPECT_EQ(filesOf("Bank 1").at(1), before.at(0));
    scene->tap({570, 44});  // the third tab
    EXPECT_EQ(presets->bank(), "Bank 2");
}

TEST_F(PresetScreensTest, theKeyboardMarksMovesAndSaves) {
    show("PresetsScreen { width: 1192; height: 736; Component.onCompleted: Dialogs.host = this }");
    const auto key = [&](Qt::Key key, Qt::KeyboardModifiers held = {}) {
        QTest::keyClick(&scene->view(), key, held);
    };
    const Files before = filesOf("Bank 1");
    for (int tab = 0; tab < 6; ++tab) key(Qt::Key_Tab);  // four banks, "Other bank", 1A
    key(Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(filesOf("Bank 1").at(4), before.at(0));
    key(Qt::Key_Space);
    EXPECT_EQ(scene->get("marked").toList(), QVariantList{4});
    EXPECT_EQ(presets->focused(), -1);

    key(Qt::Key_Down);
    key(Qt::Key_Return, Qt::ShiftModifier);
    key(Qt::Key_X);
    key(Qt::Key_Return);
    EXPECT_EQ(presets->places()->nameOf(8), "x");

    // Return alone never deletes.
    QMetaObject::invokeMethod(&scene->root(), "remove");
    key(Qt::Key_Return);
    EXPECT_TRUE(presets->places()->exists(4));
    key(Qt::Key_Tab);
    key(Qt::Key_Tab);
    key(Qt::Key_Return);
    EXPECT_FALSE(presets->places()->exists(4));
}

TEST_F(PresetScreensTest, aPlaceIsTappedOrHeldAndInBetweenNothingHappens) {
    const std::pair<const char*, QPoint> kScreens[] = {
        {"PresetStrip { width: 1192 }", {560, 56}},
        {"PresetsScreen { width: 1192; height: 736 }", place(1)},
    };
    for (const auto& [screen, second] : kScreens) {
        SCOPED_TRACE(screen);
        show(screen);
        QQuickItem& window = *scene->view().contentItem();
        const auto hold = [&, at = second](int ms) {
            scene->press(at);
            QTest::qWait(ms);
            scene->release(at);
            giveTime(100);
        };
        presets->play(0);
        hold(350);
        EXPECT_EQ(presets->sounding(), 0);
        EXPECT_FALSE(find(window, "text", "Rename only"));
        hold(650);
        EXPECT_EQ(presets->sounding(), 0);
        EXPECT_TRUE(find(window, "text", "Rename only"));

        // Another preset sounds: Return gives this one a name, and leaves its sound.
        QTest::keyClick(&scene->view(), Qt::Key_X);
        QTest::keyClick(&scene->view(), Qt::Key_Return);
        EXPECT_EQ(presets->places()->nameOf(1), "x");
        presets->play(1);
        EXPECT_EQ(heard(), 1);
        presets->rename(presets->at(1), "Number 1");

        QTest::mousePress(&scene->view(), Qt::LeftButton, {}, second);
        giveTime(650);
        QTest::mouseRelease(&scene->view(), Qt::LeftButton, {}, second);
        giveTime(100);
        EXPECT_TRUE(find(window, "text", "Rename only"));
    }
}

TEST_F(PresetScreensTest, aProgramChangeWhileTheNameIsTypedTakesNothingFromTheSound) {
    show("PresetsScreen { width: 1192; height: 736 }");
    const struct {
        int playing, slot, heardAfter;
    } kCases[] = {{0, 0, 2}, {0, 3, 2}, {2, 2, 77}};  // its own place, an empty one, the one chosen
    for (const auto& [playing, slot, heardAfter] : kCases) {
        SCOPED_TRACE(slot);
        presets->play(playing);
        model.Fxs().At(0)->SetParameter(5, 0.77f);
        openForm(slot);
        QTest::keyClick(&scene->view(), Qt::Key_X);
        presets->changeTo(9);
        presets->changeTo(2);
        QTest::keyClick(&scene->view(), Qt::Key_Return);
        EXPECT_EQ(heard(), heardAfter) << "the concert goes on, with what its place holds";
        EXPECT_EQ(presets->sounding(), 2);
        EXPECT_EQ(presets->places()->nameOf(slot), "x");
        presets->play(slot);
        EXPECT_EQ(heard(), 77);
        fill(0);
    }
}

TEST_F(PresetScreensTest, theFormMeansItsOwnPlaceAndWhatStandsThereByNow) {
    show("PresetsScreen { width: 1192; height: 736; Component.onCompleted: Dialogs.host = this }");
    QQuickItem& window = *scene->view().contentItem();
    fill(3, "Bank 2");
    openForm(3);
    presets->play(PresetSlot{"Bank 2", 3});
    const Files there = filesOf("Bank 2");
    QTest::keyClick(&scene->view(), Qt::Key_X);
    QTest::keyClick(&scene->view(), Qt::Key_Return);
    EXPECT_EQ(filesOf("Bank 2"), there);
    EXPECT_EQ(manager().nameOfPresetNumber({"Bank 1", 3}), "x");

    presets->showTab(1);
    openForm(6);  // empty
    fill(6);      // no longer, as another program has written there
    QTest::keyClick(&scene->view(), Qt::Key_X);
    QTest::keyClick(&scene->view(), Qt::Key_Return);
    giveTime(100);
    EXPECT_TRUE(find(window, "text", "Replace \"2C Number 6\"?"));
    EXPECT_EQ(manager().nameOfPresetNumber({"Bank 1", 6}), "Number 6");
}

TEST_F(PresetScreensTest, theFormAsksBeforeItReplacesANewerPresetOfTheSameName) {
    show("PresetsScreen { width: 1192; height: 736; Component.onCompleted: Dialogs.host = this }");
    presets->play(2);
    openForm(2);
    ASSERT_TRUE(manager().copyPresetNumber({"Bank 1", 5}, {"Bank 1", 2}));
    ASSERT_TRUE(manager().setName("Number 2", {"Bank 1", 2}));
    QTest::keyClick(&scene->view(), Qt::Key_Return);
    giveTime(100);
    EXPECT_TRUE(find(*scene->view().contentItem(), "text", "Replace \"1C Number 2\"?"));
    EXPECT_EQ(presets->sounding(), -1);
}

TEST_F(PresetScreensTest, aBankWithoutPresetsSaysSo) {
    presets->showTab(2);
    show("PresetsScreen { width: 1192; height: 736; Component.onCompleted: Dialogs.host = this }");
    QMetaObject::invokeMethod(&scene->root(), "markAll");
    EXPECT_TRUE(std::ranges::any_of(scene->root().children(), [](const QObject* dialog) {
        return dialog->property("text") == "There is no preset in Bank 2.";
    }));
}

TEST_F(PresetScreensTest, tabStopsOnlyAtPlacesThatAreShown) {
    show("PresetStrip { width: 1192 }");
    presets->showPage(2);
    QStringList labels;
    for (int tab = 0; tab < 7; ++tab) {
        QTest::keyClick(&scene->view(), Qt::Key_Tab);
        labels += scene->view().activeFocusItem()->property("label").toString();
    }
    EXPECT_EQ(labels, (QStringList{"", "", "3A", "3B", "3C", "3D", ""}));
}
