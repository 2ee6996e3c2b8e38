/*
 * Tests the editing of model packs, from turning a knob to the files on the disk. The fixture
 * writes an amp and a pedal as packs, registers them in the table of models and puts both into a
 * chain. The editor, panel, strip and picker then work on the selected effect, so the tests change
 * it from one side and look at it from another. Saving under a new name exchanges that effect for
 * one of a new pack.
 */
#include <QSignalSpy>

#include "packs/OlvexModelTable.h"
#include "packs/PackFiles.h"
#include "screens/Scene.h"
#include "screens/chain/panel/EffectPanel.h"
#include "screens/chain/picker/FxPicker.h"
#include "screens/chain/strip/ChainStrip.h"
#include "screens/packs/ModelPack.h"
#include "screens/packs/PackFaces.h"

namespace {

// The number at the end keeps it apart from the packs that a later test writes, which count from
// 2.
constexpr char kPedalId[] = "00000000-0000-4000-8000-000000000001";

// Two stages of the same kind, of which just the first states a value for parameter 2.
Json::Value pedalData() {
    Json::Value data =
        chain({block("olvex.eq1", "[{'id': 2, 'value': 0.25}]"), block("olvex.eq2")});
    data["panelStyle"] = "default";
    return data;
}

/// A chain with an amp and a pedal of the player, the amp selected.
class PackEditorTest : public testing::Test {
protected:
    // The packs must be on the disk before the table starts, since it makes the descriptors that
    // insert looks up. The order of the last two calls gives the pedal place 0 and the amp place
    // 1, and leaves the amp selected.
    PackEditorTest() {
        writePack(OlvexAmpPack::amps(), "2.0",
                  chain({block("olvex.preamp", "[{'id': 13, 'value': 0.5}]"), block("olvex.eq1"),
                         block("olvex.eq2"), block("olvex.reverb")}),
                  twoKnobs());
        writePack(OlvexAmpPack::distortions(), "1.0", pedalData(), twoKnobs(), kPedalId);
        OlvexModelTable(model.Manager()).start();
        insert(kPedalId);
        insert(kPackId);
    }

    void insert(const std::string& id) {
        CFx* const fx = model.Manager().FindDescriptor(id)->CreateFx();
        model.Fxs().Insert(model.Fxs().Count(), fx);
        flow.selectFx(fx);
    }
    // Asks for the selection each time. A reference kept from before a saveAs would not be the new
    // effect.
    CFx& fx() { return *flow.selectedFx(); }
    // Reads from the disk on each call, so it shows what was saved and not what is in memory. The
    // file must exist and be readable, as the result is used without a check.
    static Json::Value file(const OlvexAmpPack& kind, const std::string& id, const char* name) {
        return *readPackFile(kind.folderOf(id) / name);
    }

    SoundFlowModel model;
    const PackFaces faces;
    SoundFlowController flow{model};
};

// UndoKeys is part of the scene because a test takes steps back by keyboard.
constexpr char kEditor[] =
    "Item { width: 1160; height: 410; UndoKeys {}"
    " EffectPanel { id: effect; size: Qt.size(1160, 401) }"
    " PackEditor { anchors.fill: parent; panel: effect } }";

}  // namespace

TEST_F(PackEditorTest, aTouchIsOneStepThatCanBeTakenBack) {
    Scene scene(kEditor);
    const QPoint knob(880, 290);  // the second one: it turns two stages
    auto& document = *OlvexModelTable::modelOf(&fx());
    const auto stages = [&] {
        return std::pair(document.sigPath().findBlock("olvex.eq1")->paramValueForIndex(2),
                         document.sigPath().findBlock("olvex.eq2")->paramValueForIndex(2));
    };
    // The two stages must differ beforehand. Taking the step back then has to restore two values,
    // where one common value would not be enough.
    document.sigPath().findBlock("olvex.eq2")->setParamValueTo(0.1f, 2);
    const auto before = stages();
    ASSERT_NE(before.first, before.second);
    // Upwards is more. The whole drag, with all its moves, has to end up as a single step.
    scene.drag(knob, knob - QPoint(0, 60));
    const auto turned = stages();
    EXPECT_GT(turned.first, before.first);
    EXPECT_EQ(turned.first, turned.second);
    EXPECT_EQ(fx().GetParameter(1), turned.first);

    QTest::keyClick(&scene.view(), Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(stages(), before);
    QTest::keyClick(&scene.view(), Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(stages(), turned);

    fx().SetParameter(1, 0.9f);  // by a preset: no step
    QTest::keyClick(&scene.view(), Qt::Key_Z, Qt::ControlModifier);
    // The value set by SetParameter left no step of its own, so the key takes back the drag before
    // it and both stages return to their first values.
    EXPECT_EQ(stages(), before);
}

TEST_F(PackEditorTest, thePanelFollowsWhoeverTurnsAStage) {
    EffectPanel panel;
    QSignalSpy changes(&panel, &EffectPanel::dataChanged);
    // Changes the stage directly, past the panel and the effect's parameters. The panel has to
    // hear of it and show 0.8 in its first row.
    OlvexModelTable::modelOf(&fx())->sigPath().findBlock("olvex.preamp")->setParamValueTo(0.8f, 13);
    EXPECT_FALSE(changes.isEmpty());
    EXPECT_FLOAT_EQ(panel.data(panel.index(0), EffectPanel::Value).toFloat(), 0.8f);
}

TEST_F(PackEditorTest, aPackIsSavedRenamedAndCopied) {
    ModelPack pack;
    ChainStrip strip;
    // Row 1 is the amp, as the pedal was inserted first.
    const auto nameOnTile = [&] { return strip.data(strip.index(1), ChainStrip::Name).toString(); };
    const OlvexAmpPack& amps = OlvexAmpPack::amps();
    const Json::Value old = file(amps, kPackId, "data.json");
    fx().SetParameter(0, 0.75f);
    // Turning a knob changes the effect in memory; the file stays the same until save().
    EXPECT_EQ(file(amps, kPackId, "data.json"), old);
    EXPECT_EQ(pack.save(), "");
    EXPECT_EQ(
        file(amps, kPackId, "data.json")["sigPath"]["blocks"]["items"][0]["params"][13]["value"],
        0.75);

    // An empty answer means success, any other text says what is wrong. A path and a blank name
    // are refused and leave the tile as it was.
    EXPECT_NE(pack.rename("../x"), "");
    EXPECT_NE(pack.rename(" "), "");
    EXPECT_EQ(nameOnTile(), "Test");
    // The blank at the end is dropped before the name is used.
    EXPECT_EQ(pack.rename("Night Bus "), "");
    EXPECT_EQ(nameOnTile(), "Night Bus");

    EXPECT_EQ(pack.saveAs("Last Bus"), "");
    EXPECT_EQ(nameOnTile(), "Last Bus");
    // GetName gives the pack's id here. The copy has its own and keeps the value of the knob.
    EXPECT_NE(fx().GetName(), kPackId);
    EXPECT_FLOAT_EQ(fx().GetParameter(0), 0.75f);
    FxPicker picker;
    ASSERT_TRUE(picker.begin());
    const QModelIndex current = picker.index(picker.current());
    EXPECT_EQ(picker.data(current, FxPicker::Name), "Last Bus");
    EXPECT_EQ(picker.data(current, FxPicker::Kind), "Your amplifier");

    // A name that is taken gets the next free number, counted from 2, and the caller still
    // receives an empty answer.
    for (const char* name : {"Last Bus 2", "Last Bus 3"}) {
        EXPECT_EQ(pack.saveAs("Last Bus"), "");
        EXPECT_EQ(nameOnTile(), name);
        EXPECT_EQ(pack.name(), name);
    }
    ASSERT_TRUE(picker.begin());
    // Comes when the picker already has its rows. The new names must then be listed once each, in
    // order.
    emit flow.looksChanged();
    QStringList named;
    for (int row = 0; row < picker.rowCount(); ++row) {
        const QString name = picker.data(picker.index(row), FxPicker::Name).toString();
        if (name.startsWith("Last Bus")) named << name;
    }
    EXPECT_EQ(named, QStringList({"Last Bus", "Last Bus 2", "Last Bus 3"}));
}

TEST_F(PackEditorTest, aNewPackHasItsFaceAsIconUnlessItCameWithOne) {
    ModelPack pack;
    // Works out the path from the selected effect, so after each saveAs it points into the folder
    // of the new pack.
    const auto icon = [this] {
        const auto& packs =
            isAmpPack(fx().GetDescriptor()) ? OlvexAmpPack::amps() : OlvexAmpPack::distortions();
        return QString::fromStdString(packs.folderOf(fx().GetName()) / "icon.png");
    };
    QImage own(8, 8, QImage::Format_RGB32);
    own.fill(Qt::red);
    // Place 0 is the pedal and place 1 the amp, which are kept in different folders.
    for (const int place : {0, 1}) {
        flow.selectFx(model.Fxs().At(place));
        EXPECT_EQ(pack.saveAs("Drawn"), "");
        const QImage drawn(icon());
        EXPECT_FALSE(drawn.isNull());
        EXPECT_EQ(lookOf(*fx().GetDescriptor()).picture, "") << "its face would hold a smaller one";
        EXPECT_EQ(pack.saveAs("Another"), "");
        // The same pack under another name gives another picture, so the icon was drawn anew and
        // not copied.
        EXPECT_NE(QImage(icon()), drawn);

        // Replaces the drawn icon of Another with a picture of its own. The next copy has to take
        // that over unchanged, and now it is also used as the picture.
        own.save(icon());
        EXPECT_EQ(pack.saveAs("Copy"), "");
        EXPECT_EQ(QImage(icon()), own);
        EXPECT_EQ(lookOf(*fx().GetDescriptor()).picture, icon());
    }
}

TEST_F(PackEditorTest, hostilePanelsAreShownWithoutHarm) {
    Scene scene(kEditor);
    Json::Value many = twoKnobs();
    // Adds 98 copies, taken in turn from the first two elements, for far more knobs than a panel
    // is meant to show.
    for (int i = 0; i < 98; ++i) {
        many["elements"]["items"].append(many["elements"]["items"][i % 2]);
    }
    many["showsKnobs"] = 1e30;
    many["panelStyle"] = "../../";
    // Each panel is readable JSON with wrong contents: too many elements, wrong types, numbers out
    // of range, or a list where an object belongs.
    const Json::Value kPanels[] = {
        many,
        json("{'elements': {'items': 'none'}, 'panelStyle': {'a': [1]}, 'showsKnobs': 'x'}"),
        json("{'elements': {'items': [{'type': 5, 'paramID': -1e30, 'indexID': {}, 'res': [],"
             " 'position': 7, 'order': 'first'}]}}"),
        json("[]"),
    };
    // The number becomes the last digit of the id. The four panels get 2 to 5, and one digit keeps
    // the id at its proper length.
    int number = 2;
    for (const Json::Value& panel : kPanels) {
        SCOPED_TRACE(number);
        const std::string id = "00000000-0000-4000-8000-00000000000" + std::to_string(number++);
        writePack(OlvexAmpPack::distortions(), "1.0", pedalData(), panel, id);
        writeText(OlvexAmpPack::distortions().folderOf(id) / "background.png", "no picture");
        // The table has already started, so a pack written now has to be added by hand before
        // insert can find its descriptor.
        OlvexModelTable(model.Manager()).addDistortion(id);
        insert(id);
        giveTime(50);
        // Grabbing the window makes it draw, so a panel that fails while it is painted fails here.
        EXPECT_FALSE(scene.view().grabWindow().isNull());
        scene.tap({600, 200});
    }
}
