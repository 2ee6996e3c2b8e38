#include "screens/chain/panel/EffectPanel.h"

#include <gtest/gtest.h>

#include <QRegularExpression>
#include <QSignalSpy>
#include <QTest>

#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/rows.h"
#include "effects/registry.h"
#include "engine/chain/FxDescriptor.h"
#include "screens/chain/panel/controlState.h"
#include "support/TempHome.h"

namespace {

constexpr ParamRow kProbeRows[] = {
    switchRow("On", 1).headOfCard("Band 1"),
    knobRow("Freq", 200).inCard("Band 1").logSpan(20, 20000).shownAs(text::plainHertz),
    listRow("Step", 0, text::tenths, 2),
    knobRow("Found", 0).as(Control::ReadOut),
};
constexpr MeterRow kProbeMeters[] = {{"Reduction", 7, 0, -20, "Band 1", 1}};

/// Has all that a table can ask of a panel. Its list grows while its switch is off.
struct Probe : TableFx {
    static inline float found = 0.0f;  // as if by the audio thread

    Probe() : TableFx(kProbeRows) { setDefaults(); }
    float getParameter(int32_t index) override { return index == 3 ? found : value(index); }
    std::span<const MeterRow> meterRows() const override { return kProbeMeters; }
    std::vector<float> panelStops(int32_t index) override {
        return index == 2 && value(0) == 0 ? std::vector{0.0f, 0.5f, 1.0f} : std::vector<float>();
    }
    std::wstring panelText(int32_t index, float stop) override {
        return index == 2 && stop == 1.0f ? L"Last" : L"";
    }
    int32_t realtimeDataSize(int32_t id) override { return id == 7 ? 8 : 0; }
    bool getRealtimeData(int32_t, void* to, int32_t) override {
        std::ranges::copy(std::array{-1.0f, -5.0f}, static_cast<float*>(to));
        return true;
    }
};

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

    CFx& showProbe() {
        auto effect =
            std::make_unique<DSPLib::MultiChannelFx>([] { return std::make_unique<Probe>(); });
        model.Fxs().Insert(0, new CFx(&probe, std::move(effect)));
        flow.selectFx(model.Fxs().At(0));
        return *flow.selectedFx();
    }
    /// Whether a view was told to ask for that role of the row again.
    static bool told(const QSignalSpy& changes, int row, int role) {
        return std::ranges::any_of(changes, [&](const QVariantList& change) {
            return change[0].toModelIndex().row() <= row && row <= change[1].toModelIndex().row() &&
                   change[2].value<QList<int>>().contains(role);
        });
    }

    FxDescriptor probe{L"Probe"};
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

    for (const auto& [beyond, end] : {std::pair{1e30f, 1.0f}, {-7.0f, 0.0f}}) {
        fx.SetParameter(2, end);
        const QVariant text = at(2, EffectPanel::ValueText);
        fx.SetParameter(2, beyond);  // by a preset that others wrote
        EXPECT_EQ(at(2, EffectPanel::ValueText), text);
        EXPECT_EQ(fx.GetParameter(2), beyond);
    }

    QSignalSpy turned(&panel, &EffectPanel::turned);
    fx.SetParameter(2, 0.25f);  // by anyone
    ASSERT_EQ(turned.count(), 1);
    EXPECT_EQ(turned[0][0].toString(), "Resonance");
    EXPECT_EQ(at(2, EffectPanel::Value).toFloat(), 0.25f);
}

TEST_F(EffectPanelTest, noTwoEntriesOfAMenuReadTheSame) {
    for (const EffectEntry& entry : listEffects()) {
        const auto fx = createEffect(entry.key);
        const auto rows = fx->parameterRows();
        for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
            if (rows[i].control != Control::List) continue;
            QStringList texts = controlState(*fx, i, rows[i]).entries;
            EXPECT_EQ(texts.removeDuplicates(), 0) << entry.key << ' ' << rows[i].label;
        }
    }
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

TEST_F(EffectPanelTest, aSwitchChangesTheTextOfAnotherControl) {
    show("Ulvo2.MemoryMan");
    const auto texts = [&] {
        QStringList all;
        for (int row = 0; row < panel.rowCount(); ++row)
            all << at(row, EffectPanel::ValueText).toString();
        return all;
    };
    const qsizetype time = texts().indexOf(QRegularExpression("[0-9]+ ms"));
    ASSERT_GE(time, 0);
    const QSignalSpy changes(&panel, &EffectPanel::dataChanged);
    const QSignalSpy turned(&panel, &EffectPanel::turned);
    panel.flip(rowOf("Sync"));
    EXPECT_TRUE(texts()[time].contains('/'));
    EXPECT_TRUE(told(changes, static_cast<int>(time), EffectPanel::ValueText));
    ASSERT_EQ(turned.count(), 1);
    EXPECT_EQ(turned[0], QVariantList({"Sync", "On"}));
}

TEST_F(EffectPanelTest, aKnobTurnsAlongItsSpan) {
    CFx& fx = showProbe();
    EXPECT_NEAR(at(1, EffectPanel::Position).toFloat(), 1.0 / 3, 1e-6);
    panel.setPosition(1, 2.0 / 3);
    EXPECT_NEAR(fx.GetParameter(1), 2000, 0.01);
    EXPECT_EQ(at(1, EffectPanel::ValueText), "2.00 kHz");
    EXPECT_EQ(at(1, EffectPanel::WholeLabel), "Band 1 Freq");
}

TEST_F(EffectPanelTest, aListFollowsAnotherParameter) {
    CFx& fx = showProbe();
    EXPECT_EQ(at(2, EffectPanel::Stops).toList().size(), 2);
    const QSignalSpy changes(&panel, &EffectPanel::dataChanged);
    fx.SetParameter(0, 0);
    EXPECT_EQ(at(2, EffectPanel::Texts), QStringList({"0.0", "5.0", "Last"}));
    EXPECT_TRUE(told(changes, 2, EffectPanel::Stops));
    EXPECT_TRUE(told(changes, 2, EffectPanel::Texts));
}

TEST_F(EffectPanelTest, readsMetersAndWhatTheEffectFoundOnlyWhileShown) {
    Probe::found = 0.0f;
    showProbe().ActivateFx();
    const auto reading = [&] { return panel.readings().at(0).toMap(); };
    Probe::found = 0.7f;
    QTest::qWait(250);
    EXPECT_EQ(at(3, EffectPanel::Value), 0.0f);
    EXPECT_EQ(reading()["level"], 0.0f);

    panel.setShown(true);
    Probe::found = 0.9f;
    EXPECT_TRUE(QTest::qWaitFor([&] { return at(3, EffectPanel::Value) == 0.9f; }));
    EXPECT_EQ(reading()["level"], 0.25f);
    EXPECT_EQ(reading()["text"], "−5.0 dB");
    panel.toggle();
    EXPECT_TRUE(QTest::qWaitFor([&] { return reading()["level"] == 0.0f; }));
}

TEST_F(EffectPanelTest, aCabinetTellsWhyItStaysOffForAsLongAsTheAmpIsOn) {
    CFx& amp = show("JCM800");
    amp.ActivateFx();
    show("olvex.cab2");
    panel.setShown(true);
    EXPECT_EQ(panel.note(), "Built into the amp");
    panel.toggle();
    EXPECT_FALSE(panel.isOn());
    EXPECT_EQ(PlayerNews::sharedInstance().line(), "The cabinet is built into the amp");
    dropAnswer();

    const QSignalSpy changes(&panel, &EffectPanel::onChanged);
    amp.Deactivate();
    EXPECT_TRUE(QTest::qWaitFor([&] { return changes.count() == 1; }));
    EXPECT_EQ(panel.note(), "");
    panel.toggle();
    EXPECT_TRUE(panel.isOn());
}

TEST_F(EffectPanelTest, theConesFollowTheCabinet) {
    show("olvex.cab2");
    const QStringList names = at(0, EffectPanel::Texts).toStringList();
    for (const auto& [name, figure] : {std::pair{"2x12 Green25", "cabinet 2"},
                                       {"8x10 Bass Super", "cabinet 4"},
                                       {"1x12 Tweed Lux", "cabinet 1"}}) {
        panel.setValue(0, at(0, EffectPanel::Stops).toList().at(names.indexOf(name)).toReal());
        EXPECT_EQ(panel.figure(), figure);
    }
}
