#include "screens/chain/EffectPanel.h"

#include <gtest/gtest.h>

#include <QSignalSpy>

#include "core/EventManager.h"
#include "support/TempHome.h"

namespace {

class EffectPanelTest : public testing::Test {
protected:
    CFx& show(const char* id) {
        CFxs& fxs = model.Fxs();
        fxs.Insert(fxs.Count(), model.Manager().FindDescriptor(id)->CreateFx());
        flow.selectFx(fxs.At(fxs.Count() - 1));
        return *flow.selectedFx();
    }
    int rowOf(const QString& label) {
        for (int row = 0; row < panel.rowCount(); ++row) {
            if (at(row, EffectPanel::Label) == label) return row;
        }
        throw std::runtime_error(label.toStdString());
    }
    QVariant at(int row, int role) { return panel.data(panel.index(row), role); }

    SoundFlowModel model;
    SoundFlowController flow{model};
    EffectPanel panel;
};

}  // namespace

TEST_F(EffectPanelTest, controlsShowAndChangeTheirParameter) {
    CFx& fx = show("Ulvo2.WahHD");  // list, knobs, switch, treadle
    const int type = rowOf("Type");
    const QStringList texts = at(type, EffectPanel::Texts).toStringList();
    const QVariantList stops = at(type, EffectPanel::Stops).toList();
    ASSERT_EQ(texts.size(), stops.size());
    for (int i = 0; i < stops.size(); ++i) {
        panel.setValue(type, stops[i].toReal());
        EXPECT_EQ(at(type, EffectPanel::ValueText).toString(), texts[i]);
    }

    const int boost = rowOf("Boost On");
    const bool wasLit = at(boost, EffectPanel::Lit).toBool();
    panel.flip(boost);
    EXPECT_NE(at(boost, EffectPanel::Lit).toBool(), wasLit);
    EXPECT_EQ(at(boost, EffectPanel::ValueText).toString(), wasLit ? "Off" : "On");

    QSignalSpy turned(&panel, &EffectPanel::turned);
    fx.SetParameter(2, 0.25f);  // by anyone
    ASSERT_EQ(turned.count(), 1);
    EXPECT_EQ(turned[0][0].toString(), "Resonance");
    EXPECT_EQ(at(2, EffectPanel::Value).toFloat(), 0.25f);
}

TEST_F(EffectPanelTest, pedalsMoveThePlateThatIsShown) {
    Json::Value value;
    value["value"] = 0.75;
    EventManager& events = EventManager::sharedInstance();
    CFx& volume = show("Ulvo2.Volume");
    events.fireEventDescriptor("SigPath.VolumePedal.Volume", value);
    EXPECT_EQ(volume.GetParameter(0), 0.75f);
    CFx& wah = show("CryWah");
    value["value"] = 0.5;
    events.fireEventDescriptor("SigPath.VolumePedal.Volume", value);
    events.fireEventDescriptor("SigPath.Wah.Volume", value);
    EXPECT_EQ(volume.GetParameter(0), 0.75f);
    EXPECT_EQ(wah.GetParameter(0), 0.5f);
}

TEST_F(EffectPanelTest, anEffectThatLeavesTheChainLeavesThePanel) {
    show("Overdrive");
    model.Fxs().Remove(0);
    panel.setValue(0, 0.5);
    panel.toggle();
    EXPECT_FALSE(panel.isOn());
}
