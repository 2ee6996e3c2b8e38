#include "screens/chain/picker/FxPicker.h"

#include "packs/OlvexModelTable.h"
#include "screens/Scene.h"
#include "screens/packs/PackFaces.h"
#include "support/TempHome.h"

namespace {

/// The picker beside something that stands for the rail, opened for a reverb behind an amp.
class FxPickerTest : public testing::Test {
protected:
    FxPickerTest() {
        OlvexModelTable(model.Manager()).start();
        for (const char* id : {"Plexi", "Ulvo2.DigitalReverb"}) {
            model.Fxs().Insert(model.Fxs().Count(), model.Manager().FindDescriptor(id)->CreateFx());
        }
        flow.selectFx(model.Fxs().At(1));
        scene.emplace(R"(Item {
            id: root
            property bool finished: false
            property int railTaps: 0
            MouseArea { width: 88; height: 664; onClicked: ++root.railTaps }
            FxPicker { id: offers; Component.onCompleted: begin() }
            FxPickerView { x: 88; width: 1192; height: 664; picker: offers; onFinished: root.finished = true }
        })");
        giveTime(50);
    }
    FxPicker& picker() { return *scene->root().findChild<FxPicker*>(); }
    QString text(int row, FxPicker::Role role) {
        return picker().data(picker().index(row), role).toString();
    }
    void key(Qt::Key key) { QTest::keyClick(&scene->view(), key); }

    SoundFlowModel model;
    const PackFaces faces;
    SoundFlowController flow{model};
    std::optional<Scene> scene;
};

}  // namespace

TEST_F(FxPickerTest, offersFollowTheMarkedPlace) {
    EXPECT_EQ(picker().category(), "RVB");
    flow.selectFx(model.Fxs().At(0));
    EXPECT_EQ(text(picker().current(), FxPicker::Key), "Plexi");

    picker().displayCategory("RVB");  // whoever brought them here, they don't take the amp's place
    picker().pick(0);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Plexi");
}

TEST_F(FxPickerTest, movingOnToAnotherPlaceKeepsWhatWasTried) {
    picker().pick(picker().current() == 0 ? 1 : 0);
    const std::string tried = model.Fxs().At(1)->GetName();
    EXPECT_NE(tried, "Ulvo2.DigitalReverb");
    flow.selectFx(model.Fxs().At(0));
    picker().bringBack();
    EXPECT_EQ(model.Fxs().At(1)->GetName(), tried);
}

TEST_F(FxPickerTest, ampsStandInTheirGroups) {
    flow.selectFx(model.Fxs().At(0));
    QStringList groups;
    for (int row = 0; row < picker().rowCount(); ++row) {
        if (text(row, FxPicker::Kind) == "Your amplifier") break;
        const QString group = text(row, FxPicker::Figure);
        if (!groups.endsWith(group)) groups += group;
        EXPECT_TRUE(text(row, FxPicker::Kind).contains(' '))
            << qPrintable(text(row, FxPicker::Name));
    }
    EXPECT_EQ(groups, (QStringList{"clean", "crunch", "high gain", "bass", "acoustic"}));
}

TEST_F(FxPickerTest, tilesThatScrolledAwayLeaveTheRailAlone) {
    flow.selectFx(model.Fxs().At(0));
    giveTime(50);
    QWheelEvent wheel({600, 300}, {600, 300}, {}, {0, -420}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(&scene->view(), &wheel);
    giveTime(700);
    scene->tap({60, 200});
    EXPECT_EQ(scene->get("railTaps"), 1);
    EXPECT_EQ(model.Fxs().At(0)->GetName(), "Plexi");
    scene->tap({120, 200});
    EXPECT_GE(picker().current(), 9) << "three columns have gone by";
    EXPECT_NE(model.Fxs().At(0)->GetName(), "Plexi");
}

TEST_F(FxPickerTest, keysTryKeepAndClose) {
    const int before = picker().current();
    const std::string old = model.Fxs().At(1)->GetName();
    key(before > 0 ? Qt::Key_Up : Qt::Key_Down);
    key(Qt::Key_Return);
    EXPECT_EQ(std::abs(picker().current() - before), 1);
    EXPECT_FALSE(scene->get("finished").toBool());
    key(Qt::Key_Return);
    EXPECT_TRUE(scene->get("finished").toBool());
    scene->root().setProperty("finished", false);
    EXPECT_NE(model.Fxs().At(1)->GetName(), old);
    key(Qt::Key_Escape);
    EXPECT_TRUE(scene->get("finished").toBool());
    EXPECT_EQ(model.Fxs().At(1)->GetName(), old);
}
