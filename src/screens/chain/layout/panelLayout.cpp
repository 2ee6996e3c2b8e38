/*
 * Chooses the form of a panel and lays it out. arrangePanel describes the room as two attempts,
 * open and folded, which differ in height but share their growth. Each form returns nothing when
 * the controls don't fit, and the next one is tried: an amp or a pedal if the controls are few,
 * then an open rack without pages, and last a folded rack that may turn pages.
 */
#include "screens/chain/layout/panelLayout.h"

#include <optional>

#include "screens/chain/layout/PanelArranger.h"

QString PanelControl::wholeLabel() const {
    return label.startsWith(card) ? label : card + ' ' + label;
}

// Takes the card's name off only together with the space behind it: in a card "Tap", "Tap Time"
// becomes "Time" while "Tape" stays whole.
QString PanelControl::labelInCard() const {
    return label.startsWith(card + ' ') ? label.mid(card.size() + 1) : label;
}

namespace {

constexpr std::size_t kOnAPedal = 8;
constexpr std::size_t kBelowAWindow = 12;
constexpr double kLeastWindow = 36.0;

/// One way to lay a panel out: below the tiles or below the chips.
struct Attempt {
    // Held by reference, so content and measures must outlive the attempt and the arrangers it
    // makes.
    const PanelContent& content;
    const PanelMeasures& measures;
    QSizeF size;
    double growth;  // of the knobs, in a window that is larger than the design's
    bool folds;

    QRectF inside(const QMarginsF& margins) const { return QRectF({0, 0}, size) - margins; }
    PanelArranger arranger() const { return {content, measures, growth}; }

    /// From 0 on a panel as low as the small screen's to 1 on one as high as the design's.
    double roominess() const {
        const double low = kCompactPanel.size.height();
        // A height of 201 gives 0, 301 gives 0.5, and 401 or more gives 1.
        return std::clamp((size.height() - low) / (kTabletPanel.size.height() - low), 0.0, 1.0);
    }
    /// An upright panel has room for more, and their knobs are larger.
    int mostRows() const {
        return std::max(1, static_cast<int>(size.height() / measures.size.height()));
    }
    /// Something that a low panel has as small as the small screen does.
    double givingWay(double PanelMeasures::*measure) const {
        // At a roominess of 0.5, a stringHeight between 38 and 87 comes to 62.5 and is rounded to
        // 63. With the small screen's own measures both ends are equal.
        return std::round(std::lerp(kCompactPanel.*measure, measures.*measure, roominess()));
    }
    double stringY() const {
        return size.height() - std::round(givingWay(&PanelMeasures::stringHeight) * growth);
    }
    PanelLayout finish(PanelArranger& arranged, PanelForm form, const QRectF& room) const {
        // Moves the layout out of the arranger, so whatever is still needed from it must be read
        // before.
        PanelLayout layout = std::move(arranged.layout);
        layout.form = form;
        layout.folds = folds;
        layout.room = room;
        layout.switchSize = std::min(kTabletPanel.switchSize,
                                     std::round(givingWay(&PanelMeasures::switchSize) * growth));
        layout.stringY = stringY();
        return layout;
    }
};

/// The window takes what the controls leave.
std::optional<PanelLayout> asAmp(const Attempt& on) {
    QMarginsF margins = on.measures.amp;
    margins.setBottom(std::lerp(kCompactPanel.amp.bottom(), margins.bottom(), on.roominess()));
    const QRectF all = on.inside(margins);
    const std::pair<int, double> ways[] = {{on.mostRows(), on.measures.ampKnob},
                                           {2, on.measures.knobs[2]}};
    for (const auto& [rows, knob] : ways) {
        PanelArranger arranger = on.arranger();
        // A trial in the whole room, which tells how much height the controls take. The second
        // call puts them below the window.
        if (!arranger.arrangeRows(all, rows, knob)) continue;
        QRectF room = all;
        room.setTop(std::round(all.bottom() - arranger.usedHeight() - 4 * rows));
        QRectF window = all;
        window.setLeft(on.measures.pedal.left());
        window.setRight(on.size.width() - margins.top());
        window.setBottom(room.top() - on.givingWay(&PanelMeasures::windowGap));
        // Too low for a window: the controls keep the places of the trial, and `window` isn't set.
        if (window.height() < kLeastWindow) return on.finish(arranger, PanelForm::Amp, all);
        arranger.arrangeRows(room, rows, knob);
        PanelLayout layout = on.finish(arranger, PanelForm::Amp, room);
        layout.window = window;
        return layout;
    }
    return std::nullopt;
}

/// The wave flattens before the knobs shrink, and goes before they are too small.
std::optional<PanelLayout> asPedal(const Attempt& on) {
    const PanelMeasures& measures = on.measures;
    PanelArranger arranger = on.arranger();
    const QRectF all = on.inside(arranger.hasTall() ? measures.tall : measures.pedal);
    const int mostRows = on.mostRows();
    if (!arranger.hasTall() && arranger.arrangeRows(all, mostRows, measures.knobs[0], 1)) {
        const double free = on.stringY() - measures.stringGap - all.top();
        // The wave gets what the controls leave, within limits. On a tablet of the design's size,
        // 314 - 17 - 26 = 271 are free: controls that take 230 leave it 41. If they take 265, it
        // keeps its least 14.4, and they are arranged again in 256.6.
        const double amplitude = std::clamp(free - arranger.usedHeight(), 0.6 * measures.gap + 6,
                                            std::round(measures.amplitude * on.growth));
        const QRectF room(all.topLeft(), QSizeF(all.width(), free - amplitude));
        if (arranger.arrangeRows(room, mostRows, measures.knobs[0], 1)) {
            PanelLayout layout = on.finish(arranger, PanelForm::Pedal, room);
            layout.amplitude = amplitude;
            return layout;
        }
    }
    // Also the way for treadles and faders. The wave is left out, and up to 3 rows share the whole
    // height.
    if (!arranger.arrangeRows(all, 3, measures.knobs[1], 1)) return std::nullopt;
    return on.finish(arranger, PanelForm::Pedal, all);
}

std::optional<PanelLayout> asRack(const Attempt& on, bool mayTurnPages) {
    const QRectF room = on.inside(on.measures.rack);
    const std::size_t count = on.content.controls.size();
    const int rows = count <= 16 ? 2 : count <= 24 ? 3 : count <= 40 ? 4 : 5;
    PanelArranger arranger = on.arranger();
    const bool inCards = arranger.arrangeCards(room);
    // Cards that would need pages aren't broken up into plain rows here; the caller goes on to the
    // folded chain.
    if (!inCards && arranger.hasCards() && !mayTurnPages) return std::nullopt;
    if (!inCards && !arranger.arrangeRows(room, 8, on.measures.knobs[rows - 1], rows)) {
        arranger.arrangePages(room);
    }
    if (!arranger.layout.pages.empty() && !mayTurnPages) return std::nullopt;
    return on.finish(arranger, PanelForm::Rack, room);
}

}  // namespace

PanelLayout arrangePanel(const PanelContent& content, const PanelRoom& room) {
    PanelMeasures measures = room.compact ? kCompactPanel : kTabletPanel;
    const double wider = room.size.width() / measures.size.width();
    const double higher = room.size.height() / measures.size.height();
    // An upright panel makes up for its width with more rows, but not for that of its faders.
    const double growth = std::max(1.0, std::sqrt(wider * higher));
    // Faders follow the smaller ratio: at the design's width and twice its height, knobs grow by
    // 1.41 while the band stays as it is.
    measures.band *= std::max(1.0, std::min(wider, higher));
    const Attempt open{content, measures, room.size, growth, false};
    const Attempt folded{content, measures, {room.size.width(), room.foldedHeight}, growth, true};

    const std::size_t count = content.controls.size();
    const bool isNarrow = room.size.width() < 800 && open.mostRows() == 1;
    const bool isAmp = content.hasWindow && count <= (isNarrow ? kOnAPedal : kBelowAWindow) &&
                       !open.arranger().hasTall();
    if (isAmp || (!content.hasWindow && count <= kOnAPedal)) {
        for (const Attempt& attempt : {open, folded}) {
            if (auto layout = isAmp ? asAmp(attempt) : asPedal(attempt)) return *layout;
        }
    }
    // Up to 24 controls on a tablet, or 8 on a small screen, may stay below the tiles; more need a
    // panel at least as high as the design's folded one.
    if (count <= measures.mostBelowTiles || room.size.height() >= measures.foldedHeight) {
        if (auto layout = asRack(open, false)) return *layout;
    }
    // Holds a value in any case, because asRack returns nothing only where pages may not be
    // turned.
    return *asRack(folded, true);
}
