#include "screens/chain/panelLayout.h"

#include <gtest/gtest.h>

#include "effects/registry.h"

namespace {

struct Screen {
    const char* name;
    bool compact;
    double width, height, foldedHeight;  // of the panel
    double finger;                       // the least size of a touch area
};
constexpr Screen kScreens[] = {{"1280x800", false, 1160, 401, 535, 53},
                               {"800x480", true, 712, 201, 297, 44}};

void expectRoomForAll(const std::vector<PanelControl>& controls, bool isAmp) {
    for (const Screen& screen : kScreens) {
        SCOPED_TRACE(screen.name);
        const bool folds = foldsChain(controls.size(), screen.compact);
        const QSizeF size(screen.width, folds ? screen.foldedHeight : screen.height);
        const PanelForm form = panelForm(controls.size(), isAmp, screen.compact);
        const PanelLayout layout = arrangePanel(controls, form, size, screen.compact);
        ASSERT_EQ(layout.cells.size(), controls.size());
        for (std::size_t i = 0; i < controls.size(); ++i) {
            SCOPED_TRACE(controls[i].label.toStdString());
            const PanelCell& cell = layout.cells[i];
            EXPECT_TRUE(QRectF(QPointF(0, 0), size).contains(cell.place));
            EXPECT_GE(cell.place.width(), screen.finger);
            EXPECT_GE(cell.place.height(),
                      screen.finger - 10);  // a card's head is a row as a whole
            EXPECT_LT(cell.page, layout.pages);
            for (std::size_t j = 0; j < i; ++j) {
                const PanelCell& other = layout.cells[j];
                const bool together = cell.page < 0 || other.page < 0 || cell.page == other.page;
                const QRectF common = cell.place & other.place;
                EXPECT_FALSE(together && common.width() > 0.01 && common.height() > 0.01)
                    << "lies over " << controls[j].label.toStdString();
            }
        }
    }
}

}  // namespace

TEST(PanelLayout, hasRoomForAnyNumberOfControls) {
    for (int count = 1; count <= 70; ++count) {
        SCOPED_TRACE(count);
        std::vector<PanelControl> controls;
        for (int i = 0; i < count; ++i)
            controls.push_back({QString(QChar('A' + i)), Control::Knob});
        expectRoomForAll(controls, false);
        if (count > 1) controls[1].kind = Control::List;
        controls.back().kind = Control::Treadle;
        expectRoomForAll(controls, false);
    }
}

TEST(PanelLayout, hasRoomForEveryEffect) {
    for (const std::string& key : listEffectKeys()) {
        SCOPED_TRACE(key);
        std::vector<PanelControl> controls;
        const auto effect = createEffect(key);
        for (const ParamRow& row : effect->parameterRows()) {
            if (row.control != Control::Hidden) controls.push_back({row.label, row.control});
        }
        if (!controls.empty())
            expectRoomForAll(controls, std::string("Amp") == findEffect(key)->category);
    }
}

TEST(PanelLayout, labelsThatRepeatWithANumberBecomeCards) {
    std::vector<PanelControl> controls;
    for (int tap = 1; tap <= 16; ++tap) {
        const QString name = "Tap " + QString::number(tap);
        controls.push_back({name, Control::Switch});
        for (const char* what : {" Time", " Level", " Pan"}) controls.push_back({name + what});
    }
    controls.push_back({"Bar", Control::List});
    controls.push_back({"Mix"});
    expectRoomForAll(controls, false);
    const PanelLayout layout = arrangePanel(controls, PanelForm::Rack, {1160, 535}, false);
    ASSERT_EQ(layout.cards.size(), 16u);
    EXPECT_EQ(layout.cards[8].title, "Tap 9");
    EXPECT_EQ(layout.cells[1].label, "Time");
    EXPECT_TRUE(layout.cells[0].isHead);
    EXPECT_EQ(layout.cells[3].toggle, 0);
    EXPECT_EQ(layout.cells.back().page, -1);  // what all share stays on every page
    EXPECT_GT(layout.pages, 1);
}
