/*
 * Chooses the form of a panel by the number of its controls, and the room, rows and knob size with
 * which PanelArranger places them. On a rack cards are tried first; plain rows follow only if that
 * fails.
 */
#include "screens/chain/panelLayout.h"

#include "screens/chain/PanelArranger.h"

namespace {

constexpr std::size_t kInOneRow = 8;

/// Where controls may stand, from the room's corner and what stays free at the other sides.
QRectF inside(QSizeF panel, const QRectF& free) {
    // Width and height of free are the margins at the right and bottom: a panel 1000 wide with x
    // 20 and width 40 leaves 940.
    return {free.x(), free.y(), panel.width() - free.x() - free.width(),
            panel.height() - free.y() - free.height()};
}

int rowsFor(std::size_t controls, bool compact) {
    if (controls <= kInOneRow) return 1;
    if (controls <= 16) return 2;
    // A compact panel stops at three rows: 30 controls take 3 there, otherwise 4.
    if (controls <= 24 || compact) return 3;
    return controls <= 40 ? 4 : 5;
}

}  // namespace

PanelForm panelForm(std::size_t controls, bool isAmp, bool compact) {
    // Ten controls of an amp keep the window, but on a compact panel they become a rack.
    if (isAmp && controls <= (compact ? kInOneRow : 12)) return PanelForm::Amp;
    return controls <= kInOneRow ? PanelForm::Pedal : PanelForm::Rack;
}

bool foldsChain(std::size_t controls, bool compact) {
    return controls > (compact ? kInOneRow : 24);
}

PanelLayout arrangePanel(const std::vector<PanelControl>& controls, PanelForm form, QSizeF panel,
                         bool compact) {
    const PanelMeasures& measures = compact ? kCompactPanel : kTabletPanel;
    PanelArranger arranger(controls, compact);
    if (form == PanelForm::Amp) {
        arranger.arrange(inside(panel, measures.amp), 1, measures.ampKnob);
    } else if (form == PanelForm::Pedal) {
        const bool isTall = std::ranges::any_of(controls, isTallControl, &PanelControl::kind);
        arranger.arrange(inside(panel, isTall ? measures.tall : measures.pedal), 1,
                         measures.knobs[0]);
    } else if (!arranger.arrangeCards(inside(panel, measures.rack))) {
        const int rows = rowsFor(controls.size(), compact);
        arranger.arrange(inside(panel, measures.rack), rows, measures.knobs[rows - 1]);
    }
    return std::move(arranger.layout);
}
