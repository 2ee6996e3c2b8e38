/*
 * Drives a SoundFlowController on a real SoundFlowModel and reads the outcome from the order,
 * switches and parameters of the effects. Chains travel through two files: presets by savePreset
 * and loadPreset, and the working chain by saveStatus and restoreStatus, which use the state file.
 * The fixture fills the model before it selects the drive, and removes the state file at the end,
 * so that one test's chain doesn't come back in the next.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>

#include "app/chain/SoundFlowController.h"
#include "core/AppPreference.h"
#include "core/events/EventManager.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

namespace {

/// A chain of a gate, a drive and an amp, where the drive is selected.
class SoundFlowTest : public testing::Test {
protected:
    SoundFlowTest() {
        for (const char* id : {"Noisegate", "Overdrive", "Plexi"}) {
            model.Fxs().Insert(model.Fxs().Count(), descriptor(id).CreateFx());
        }
        flow.selectFx(&at(1));
    }
    ~SoundFlowTest() override {
        std::filesystem::remove(SoundFlowController::currentStateFileName());
    }

    IFxDescriptor& descriptor(const char* id) { return *model.Manager().FindDescriptor(id); }
    // Looks the place up on each call, so after a pick, an exchange or a load the same number
    // gives the effect that stands there now.
    CFx& at(int place) { return *model.Fxs().At(place); }
    // A blank follows each name, the last one too, which is why the expected strings end in one.
    std::string ids() {
        std::string all;
        for (CFx& fx : model.Fxs()) all += fx.GetName() + " ";
        return all;
    }

    // The controller is built from the model, so the model has to be declared first; it is then
    // also destroyed last.
    SoundFlowModel model;
    SoundFlowController flow{model};
    const std::filesystem::path file = docPath() / "one.VoxariPreset";
};

}  // namespace

// The second pass replaces the Fuzz of the first, so the switch is tried once on and once off at
// the same place.
TEST_F(SoundFlowTest, aReplacedEffectKeepsItsPlaceAndItsSwitch) {
    for (const bool on : {true, false}) {
        SCOPED_TRACE(on);
        flow.selectFx(&at(1));
        on ? at(1).ActivateFx() : at(1).Deactivate();
        flow.pickWithDescriptor(descriptor(on ? "Fuzz" : "ProCoRat"));
        EXPECT_EQ(ids(), on ? "Noisegate Fuzz Plexi " : "Noisegate ProCoRat Plexi ");
        EXPECT_EQ(at(1).active, on);
        EXPECT_EQ(flow.selectedFx(), &at(1));
    }
    EXPECT_NE(flow.currentStatusXMLString().find(R"(selected="true" descriptor="ProCoRat")"),
              std::string::npos);
    // With nothing selected there is no place to fill, and a pick changes nothing.
    flow.selectFx(nullptr);
    flow.pickWithDescriptor(descriptor("Fuzz"));
    EXPECT_EQ(ids(), "Noisegate ProCoRat Plexi ");
}

TEST_F(SoundFlowTest, aSavedChainComesBackUnderItsName) {
    std::string told = "nothing";
    QObject::connect(&flow, &SoundFlowController::loadedFrom,
                     [&told](const auto&, const std::string& name) { told = name; });
    at(1).ActivateFx();
    at(1).SetParameter(2, 0.25f);
    // The name has umlauts, an ampersand and quotes: they are escaped in the file and must be told
    // unescaped after loading.
    ASSERT_TRUE(flow.savePreset(file, "Süß & \"laut\"", "for the bridge", "Rock"));
    EXPECT_NE(readWhole(file, 1 << 20)
                  ->find("<VoxariPreset name=\"Süß &amp; &quot;laut&quot;\" description=\"for the "
                         "bridge\" category=\"Rock\">"),
              std::string::npos);

    // Order, switch and value are all changed after saving, so the checks below can't pass on what
    // was merely left over.
    flow.exchangeFx(0, 1);
    at(0).Deactivate();
    at(0).SetParameter(2, 0.75f);
    ASSERT_TRUE(flow.loadPreset(file));
    EXPECT_EQ(ids(), "Noisegate Overdrive Plexi ");
    EXPECT_TRUE(at(1).active);
    EXPECT_EQ(at(1).GetParameter(2), 0.25f);
    // The drive was selected when the preset was saved, and the load selects it again.
    EXPECT_EQ(flow.selectedFx(), &at(1));
    EXPECT_EQ(told, "Süß & \"laut\"");
}

TEST_F(SoundFlowTest, theSoundDoesNotWaitForThePanelOfAnotherEffect) {
    ASSERT_TRUE(flow.savePreset(file, "one", "", ""));
    std::string panels;
    QObject::connect(&flow, &SoundFlowController::selectedFxChanged, [&] {
        // Notes whether the model is faded out at the moment the selection is told. Signals
        // without a selected effect are left out, so the two words expected stand for the pick and
        // the load.
        if (flow.selectedFx()) panels += model.IsFadedOut() ? "silent " : "sounding ";
    });
    flow.pickWithDescriptor(descriptor("Fuzz"));
    ASSERT_TRUE(flow.loadPreset(file));
    EXPECT_EQ(panels, "sounding sounding ");
}

TEST_F(SoundFlowTest, whatDoesNotLoadLeavesTheChainAlone) {
    const std::string chain = flow.currentStatusXMLString();
    // In turn: nothing at all, a tag cut short, a foreign root, a chain without effects, and a
    // chain whose only effect is unknown. Comparing the whole status text also catches a change of
    // selection or of a value.
    for (const char* text : {"", "<VoxariPreset", "<Song/>", "<VoxariPreset><Fxs/></VoxariPreset>",
                             "<VoxariPreset><Fxs><Fx descriptor='Gone'/></Fxs></VoxariPreset>"}) {
        SCOPED_TRACE(text);
        ASSERT_TRUE(writeWhole(file, text));
        EXPECT_FALSE(flow.loadPreset(file));
        EXPECT_EQ(flow.currentStatusXMLString(), chain);
    }
    EXPECT_FALSE(flow.loadPreset(docPath() / "none.VoxariPreset"));
    EXPECT_FALSE(flow.savePreset("/proc/none/x.VoxariPreset", "", "", ""));
}

TEST_F(SoundFlowTest, knobsReturnToThePresetsValues) {
    // Before a preset was loaded, the default is the value the effect came with.
    EXPECT_EQ(flow.defaultParameter(at(1), 2), at(1).GetParameter(2));
    at(1).SetParameter(2, 0.3f);
    ASSERT_TRUE(flow.savePreset(file, "", "", ""));
    ASSERT_TRUE(flow.loadPreset(file));
    at(1).SetParameter(2, 0.9f);
    EXPECT_EQ(flow.defaultParameter(at(1), 2), 0.3f);
    // The default goes with the effect and not with its place: after the exchange the drive still
    // returns to 0.3.
    flow.exchangeFx(0, 1);
    EXPECT_EQ(flow.defaultParameter(at(0), 2), 0.3f);
    flow.selectFx(&at(0));
    flow.pickWithDescriptor(descriptor("ProCoRat"));
    // A newly picked effect returns to its own first value, although the preset was loaded for the
    // effect it replaced.
    const float fresh = at(0).GetParameter(0);
    at(0).SetParameter(0, 1.0f);
    EXPECT_EQ(flow.defaultParameter(at(0), 0), fresh);
}

TEST_F(SoundFlowTest, theWorkingChainComesBackAfterAStart) {
    // Empties the chain first, so that whatever is there afterwards came from restoreStatus.
    const auto restored = [&] {
        while (model.Fxs().Count() > 0) model.Fxs().Remove(0);
        flow.restoreStatus();
        return ids();
    };
    QSignalSpy failed(&flow, &SoundFlowController::failed);
    const std::string initial = restored();
    EXPECT_NE(initial, "");

    // Makes a chain that differs from the initial one; the exchange needs at least two effects in
    // it.
    flow.selectFx(&at(0));
    flow.pickWithDescriptor(descriptor("Noisegate"));
    flow.exchangeFx(0, 1);
    const std::string mine = ids();
    flow.saveStatus();
    EXPECT_EQ(restored(), mine);

    // With the preference off the saved file is ignored but stays, as the next restore finds it
    // again.
    AppPreference::setBoolValue(false, "Behavior.loadLastSoundFlowState");
    EXPECT_EQ(restored(), initial);
    AppPreference::removeValueOf("Behavior.loadLastSoundFlowState");

    // One start that died in it costs nothing; after two it is put aside.
    const std::string state = SoundFlowController::currentStateFileName();
    // Read now, because the file is about to be put aside and its content has to be compared
    // later.
    const auto saved = *readWhole(state, 1 << 20);
    // The key holds how many starts didn't finish: true counts as one of them, and the 2 below as
    // two.
    AppPreference::setBoolValue(true, "SoundFlow.IsRestoring");
    EXPECT_EQ(restored(), mine);
    EXPECT_EQ(failed.count(), 0);
    AppPreference::setIntValue(2, "SoundFlow.IsRestoring");
    EXPECT_EQ(restored(), initial);
    ASSERT_EQ(failed.count(), 1);
    EXPECT_TRUE(failed[0][0].toString().endsWith(QString::fromStdString(state + ".broken")));

    // A second file put aside gets a number, so the first one survives with its content. The save
    // in between must touch neither.
    ASSERT_TRUE(writeWhole(state, "<broken"));
    EXPECT_EQ(restored(), initial);
    EXPECT_EQ(failed.count(), 2);
    flow.saveStatus();
    EXPECT_EQ(*readWhole(state + ".broken", 1 << 20), saved);
    EXPECT_EQ(*readWhole(state + ".broken.2", 100), "<broken");
}

TEST_F(SoundFlowTest, eventsSwitchAndTurnEffects) {
    EventManager& events = EventManager::sharedInstance();
    flow.selectFx(nullptr);
    EXPECT_EQ(events.valueForEvent("SigPath.ToggleSelectedFx"), false);
    flow.selectFx(&at(1));
    const bool before = at(1).active;
    events.fireEventDescriptor("SigPath.ToggleSelectedFx");
    EXPECT_EQ(at(1).active, !before);
    EXPECT_EQ(events.valueForEvent("SigPath.ToggleSelectedFx"), !before);

    flow.selectFx(&at(0));
    flow.pickWithDescriptor(descriptor("Overdrive"));
    // Two effects of one category in opposite states: each is flipped, not set alike. The event's
    // value is then false like the first effect, although the second is on.
    at(0).ActivateFx();
    at(1).Deactivate();
    events.fireEventDescriptor("SigPath.ToggleFx.STOMP");
    EXPECT_FALSE(at(0).active);
    EXPECT_TRUE(at(1).active);
    EXPECT_EQ(events.valueForEventDescriptor("SigPath.ToggleFx.STOMP"), false);
}

TEST_F(SoundFlowTest, aNotificationSwitchesTheSelectedEffectOrTurnsTheFirstOfAName) {
    for (const int place : {0, 1}) {
        flow.selectFx(&at(place));
        flow.pickWithDescriptor(descriptor("Overdrive"));
        at(place).SetParameter(0, 0.1f);
        at(place).ActivateFx();
    }
    // Both places hold an Overdrive and the second is selected. The name reaches the first one
    // only, whatever is selected.
    flow.onNotify({"SigPath.SetFxParameter", "",
                   jsonObject({{"FxId", "Overdrive"}, {"ParamId", 0}, {"value", 0.75}})});
    EXPECT_EQ(at(0).GetParameter(0), 0.75f);
    EXPECT_EQ(at(1).GetParameter(0), 0.1f);

    // A value of 0, as when a button is let go, switches nothing; otherwise each press would
    // switch twice.
    flow.onNotify({"SigPath.ToggleSelectedFx", "", jsonObject({{"value", 0}})});
    EXPECT_TRUE(at(1).active);
    flow.onNotify({"SigPath.ToggleSelectedFx", "", jsonObject({{"value", 1}})});
    EXPECT_FALSE(at(1).active);
    EXPECT_TRUE(at(0).active);
}
