#include "screens/chain/layout/panelLayout.h"

#include <gtest/gtest.h>

#include "effects/registry.h"
#include "screens/chain/panel/EffectPanel.h"
#include "support/TempHome.h"

namespace {

/// What the chain screen has for its panel in a window.
PanelRoom roomIn(QSize window) {
    const bool compact = window.width() < 1000 || window.height() < 640;
    if (compact) return {window - QSize(88, 279), window.height() - 185.0, true};
    const double growth =
        std::clamp(std::min(window.width() / 1280.0, window.height() / 800.0), 1.0, 1.5);
    const double height = window.height() - 187.0;
    return {{window.width() - 120.0, height - std::round(212 * growth)}, height - 76, false};
}

constexpr QSize kWindows[] = {{800, 440},  {800, 480},  {853, 480},   {1024, 600}, {999, 900},
                              {1000, 640}, {1097, 686}, {1280, 720},  {1280, 736}, {1366, 700},
                              {1280, 800}, {1920, 620}, {1920, 1080}, {800, 1280}, {1000, 1600}};

bool overlap(const QRectF& a, const QRectF& b) {
    const QRectF common = a & b;
    return common.width() > 0.01 && common.height() > 0.01;
}

void expectRoomForAll(const PanelLayout& layout, const PanelRoom& room) {
    const double height = layout.folds ? room.foldedHeight : room.size.height();
    const double column = room.compact ? 150 : 214;
    const double arrows = layout.pages.empty() ? 0 : room.compact ? 53 : 64;
    const QRectF free(column, 0, room.size.width() - column - arrows + 0.01, height);
    std::vector<PanelCell> all = layout.cells;
    all.insert(all.end(), layout.meters.begin(), layout.meters.end());
    for (std::size_t i = 0; i < all.size(); ++i) {
        const PanelCell& cell = all[i];
        const std::string label = cell.label.toStdString();
        EXPECT_TRUE(free.contains(cell.place)) << label;
        EXPECT_FALSE(overlap(cell.place, layout.window)) << label;
        EXPECT_GE(cell.place.width(), std::max(44.0, cell.knob)) << label;
        EXPECT_TRUE(i >= layout.cells.size() || cell.place.height() >= 44) << label;
        EXPECT_TRUE(cell.knob == 0 || cell.knob >= (room.compact ? 55 : 62)) << label;
        EXPECT_LT(cell.page, std::max<qsizetype>(1, layout.pages.size())) << label;
        if (layout.amplitude > 0) {
            EXPECT_LE(cell.place.bottom(), layout.stringY - layout.amplitude) << label;
        }
        for (std::size_t j = 0; j < i; ++j) {
            const bool together = cell.page < 0 || all[j].page < 0 || cell.page == all[j].page;
            EXPECT_FALSE(together && overlap(cell.place, all[j].place))
                << label << " lies over " << all[j].label.toStdString();
        }
    }
}

void expectRoomForAll(const PanelContent& content) {
    for (const QSize window : kWindows) {
        SCOPED_TRACE(testing::Message() << window.width() << "x" << window.height());
        const PanelLayout layout = arrangePanel(content, roomIn(window));
        ASSERT_EQ(layout.cells.size(), content.controls.size());
        expectRoomForAll(layout, roomIn(window));
    }
}

PanelContent knobs(int count, bool hasWindow = false) {
    return {std::vector<PanelControl>(count, {"Gain"}), {}, hasWindow};
}

/// Cards with a switch in their head, and what they share.
PanelContent taps(int count, int knobsInEach, int shared) {
    PanelContent content = knobs(shared);
    for (int tap = 1; tap <= count; ++tap) {
        const QString card = "Tap " + QString::number(tap);
        content.controls.push_back({card + " On", Control::Switch, card, true});
        content.controls.insert(content.controls.end(), knobsInEach,
                                {card + " Time", Control::Knob, card});
    }
    return content;
}

}  // namespace

TEST(PanelLayout, hasRoomForAnyNumberOfControls) {
    for (const int count : {1, 2, 5, 7, 8, 9, 12, 13, 16, 17, 24, 25, 40, 41, 57, 70}) {
        SCOPED_TRACE(count);
        expectRoomForAll(knobs(count, true));
        PanelContent content = knobs(count);
        expectRoomForAll(content);
        content.meters.assign(4, {"Input"});
        content.controls[count / 2] = {"Type", Control::List, {}, false, {"Quarter note triplet"}};
        expectRoomForAll(content);
        content.controls.back().kind = Control::Treadle;
        expectRoomForAll(content);
        for (int i = 0; i < count * 2 / 3; ++i) content.controls[i].kind = Control::Fader;
        content.controls.back().kind = Control::Knob;
        expectRoomForAll(content);
    }
}

TEST(PanelLayout, hasRoomForAnyCards) {
    for (const int cards : {1, 4, 16}) {
        for (const int inEach : {0, 3, 5, 10, 30}) {
            if (cards * inEach > 60) continue;
            for (const int shared : {0, 4, 11, 30}) {
                SCOPED_TRACE(testing::Message() << cards << " of " << inEach << ", " << shared);
                PanelContent content = taps(cards, inEach, shared);
                content.meters = {{"Gain", Control::ReadOut, "Tap 1"}, {"Output"}};
                expectRoomForAll(content);
            }
        }
    }
}

TEST(PanelLayout, hasRoomForEveryOfferedEffect) {
    SoundFlowModel model;
    SoundFlowController flow(model);
    EffectPanel panel;
    for (const EffectEntry& entry : listEffects()) {
        if (!entry.offered) continue;
        SCOPED_TRACE(entry.key);
        model.Fxs().Insert(0, model.Manager().FindDescriptor(entry.key)->CreateFx());
        flow.selectFx(model.Fxs().At(0));
        for (const QSize window : kWindows) {
            SCOPED_TRACE(testing::Message() << window.width() << "x" << window.height());
            const PanelRoom room = roomIn(window);
            panel.setCompact(room.compact);
            panel.setFoldGain(room.foldedHeight - room.size.height());
            panel.setSize(room.size);
            expectRoomForAll(panel.layout(), room);
        }
        model.Fxs().Remove(0);
    }
}

TEST(PanelLayout, ornamentsGiveWayFirstThenTheChainThenPagesTurn) {
    const PanelLayout designed = arrangePanel(knobs(8, true), roomIn({1280, 800}));
    const PanelLayout low = arrangePanel(knobs(8, true), roomIn({1366, 700}));
    const PanelLayout large = arrangePanel(knobs(8, true), roomIn({1920, 1080}));
    EXPECT_EQ(designed.cells[0].knob, 92);
    EXPECT_NEAR(designed.window.height(), 186, 2);
    EXPECT_EQ(low.cells[0].knob, 92);
    EXPECT_LT(low.window.height(), 120);
    EXPECT_FALSE(low.folds);
    EXPECT_GT(large.cells[0].knob, 120);
    EXPECT_GT(large.window.height(), 250);

    EXPECT_FALSE(arrangePanel(knobs(24), roomIn({1280, 800})).folds);
    const PanelLayout folded = arrangePanel(knobs(24), roomIn({1097, 686}));
    EXPECT_TRUE(folded.folds);
    EXPECT_TRUE(folded.pages.empty());
    EXPECT_EQ(arrangePanel(knobs(57), roomIn({800, 480})).pages.size(), 3);
}

TEST(PanelLayout, anUprightPanelHasLargeKnobs) {
    for (const int count : {1, 3, 4, 8}) {
        EXPECT_GE(arrangePanel(knobs(count), roomIn({800, 1280})).cells[0].knob, 140) << count;
    }
    EXPECT_GE(arrangePanel(knobs(6, true), roomIn({800, 1280})).cells[0].knob, 120);
}

TEST(PanelLayout, cardsGoOnPagesAndWhatTheyShareStays) {
    const PanelLayout layout = arrangePanel(taps(16, 3, 2), roomIn({1280, 800}));
    ASSERT_EQ(layout.cards.size(), 16u);
    EXPECT_EQ(layout.pages, QStringList({"Taps 1 to 8", "Taps 9 to 16"}));
    EXPECT_EQ(layout.cards[8].page, 1);
    EXPECT_EQ(layout.cells[0].page, -1);
    EXPECT_TRUE(layout.cells[2].isHead);
    EXPECT_EQ(layout.cells[3].label, "Time");
    EXPECT_EQ(layout.cells[3].toggle, 2);
    EXPECT_EQ(arrangePanel(taps(16, 3, 0), roomIn({800, 480})).pages.first(), "Taps 1 to 4");
}
