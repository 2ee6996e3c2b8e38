/*
 * Sorts the controls and meters that name a card into groups, seeks a deck of equally large cards
 * that holds them on few pages, and then places them with one size of knob. The search reckons
 * with the least knobs and leaves the layout alone; placing turns the deck into rectangles. What
 * belongs to no card goes below the cards, or onto pages of its own. An empty `layout.pages` means
 * a single page, and arrangeCards relies on that to tell whether room for the arrows is needed.
 */
#include <numeric>

#include "screens/chain/layout/PanelArranger.h"

// The cards of a PanelArranger.

namespace {

constexpr double kBesideKnobs = 2.0;  // to the edges of their card
constexpr double kBelowKnobs = 2.0;
constexpr double kHeadMeter = 100.0;  // the least width of a meter beside a title
constexpr double kWidestHeadMeter = 220.0;
constexpr int kMostRows = 3;

// Rounds up: 9 cards with 4 to a row take (9 + 3) / 4 = 3 rows. `by` must be above 0.
int divideUp(std::size_t count, int by) { return (static_cast<int>(count) + by - 1) / by; }

/// "Mic 2" for one card, "Taps 1 to 8" for a run, "Input to Tone" for unlike ones.
QString pageName(const QString& first, const QString& last, bool isPair) {
    if (first == last) return first;
    const char* const link = isPair ? ", " : " to ";
    // Without the test for a space, "Input" and "Tone" would both have an empty beginning and pass
    // as a run.
    const bool isRun = first.contains(' ') && first.section(' ', 0, -2) == last.section(' ', 0, -2);
    if (!isRun) return first + link + last;
    return first.section(' ', 0, -2) + "s " + first.section(' ', -1) + link + last.section(' ', -1);
}

}  // namespace

/// What stands in one card.
struct PanelArranger::Group {
    QString title;
    int head = -1;
    Indexes members = {};  // without the head
    Indexes meters = {};
};

/// How cards lie on their pages.
struct PanelArranger::Deck {
    int innerRows;  // of controls in a card
    int columns;
    int rows;
    int pages;
};

bool PanelArranger::hasCards() const {
    return std::ranges::any_of(
        m_others, [&](std::size_t i) { return !m_content.controls[i].card.isEmpty(); });
}

// Groups stand in the order in which their first controls come, which becomes the order of the
// cards. Labels in `layout` are shortened on the way, so arrangeCards calls this after startAnew
// in each pass.
std::vector<PanelArranger::Group> PanelArranger::groups(Indexes& shared, Indexes& sharedMeters) {
    std::vector<Group> all;
    for (const std::size_t i : m_others) {
        const PanelControl& control = m_content.controls[i];
        if (control.card.isEmpty()) {
            shared.push_back(i);
            continue;
        }
        auto group = std::ranges::find(all, control.card, &Group::title);
        if (group == all.end()) group = all.insert(group, {control.card});
        layout.cells[i].label = control.labelInCard();
        // The first head wins. Another one in the same card becomes a plain member and so still
        // gets a cell.
        if (control.isHead && group->head < 0) {
            group->head = static_cast<int>(i);
        } else {
            group->members.push_back(i);
        }
    }
    // Meters come last, when every group exists. No group has an empty title, so a meter without a
    // card finds none and is shared, as is one whose card has no controls.
    for (std::size_t i = 0; i < m_content.meters.size(); ++i) {
        const auto group = std::ranges::find(all, m_content.meters[i].card, &Group::title);
        (group == all.end() ? sharedMeters : group->meters).push_back(i);
        if (group != all.end()) layout.meters[i].label = m_content.meters[i].labelInCard();
    }
    return all;
}

bool PanelArranger::arrangeCards(QRectF room) {
    if (!hasCards()) return false;
    // The first pass uses the whole width and counts only if everything is on one page. The second
    // gives up the width of the arrows and accepts pages.
    for (const bool hasArrows : {false, true}) {
        startAnew();
        Indexes shared, meters;
        const std::vector<Group> all = groups(shared, meters);
        if (hasArrows) room.setWidth(room.width() - m_measures.arrows);
        const QRectF rest = placeTall(placeMeters(meters, room), room.width());
        if (placeDeck(all, shared, rest) && (hasArrows || layout.pages.empty())) return true;
    }
    return false;
}

/// What all cards share stays below them on every page; where that leaves no room for a card, it
/// gets pages of its own.
bool PanelArranger::placeDeck(const std::vector<Group>& all, const Indexes& shared, QRectF room) {
    // A value of 0 passes this test: nothing is shared, and the cards get the full height. No
    // value means that two rows of least knobs don't hold what is shared.
    if (const auto rows = rowsOfShared(shared, room.width())) {
        for (const double knob : {grown(m_measures.sharedKnob), m_measures.leastKnob}) {
            // The 2 pixels for each row make up for the 2 that placeCards adds below the cards. On
            // a tablet a knob of 62 needs a cell of 104, so 106 are kept back and at least 104
            // remain.
            const double below = *rows * (m_measures.cellHeight(knob) + 2);
            const double least = *rows * (m_measures.cellHeight(m_measures.leastKnob) + 2);
            const QRectF above = room.adjusted(0, 0, 0, -below);
            const auto deck = deckFor(all, above.size());
            const auto fullest = deckFor(all, {room.width(), room.height() - least});
            // Larger shared knobs mustn't cost a page, so they are refused when the cards would
            // fit on fewer pages above the least ones.
            if (!deck || deck->pages > fullest->pages) continue;
            room.setTop(placeCards(all, *deck, above));
            placeShared(shared, room, *rows);
            return true;
        }
    }
    const auto deck = deckFor(all, room.size());
    if (!deck) return false;
    // The shared controls go first, because placeCards counts its pages from those already in
    // `layout.pages`.
    addPages(shared, room);
    placeCards(all, *deck, room);
    return true;
}

// On a tablet a switch takes 81, and any other control its text and 10 more, but at least 108.
double PanelArranger::headWidthOf(const Group& group) const {
    if (group.head < 0) return 0.0;
    const auto head = static_cast<std::size_t>(group.head);
    if (m_content.controls[head].kind == Control::Switch) return 1.5 * m_measures.cardHead;
    return std::max(m_textNeeds[head] + 10, 2.0 * m_measures.cardHead);
}

/// Of its controls in so many rows.
double PanelArranger::innerWidthOf(const Group& group, int rows) const {
    const std::vector<double> needs = needsOf(group.members);
    double width = std::accumulate(needs.begin(), needs.end(), 0.0);
    // Tries 1, 2, 3 and more least cells and ends at the first width that holds the controls in
    // `rows`. On a tablet, six controls of 68 that take one column each start at 408; for 2 rows,
    // 68 and 136 are too narrow and 204 is taken. Without members the width is 0 and the loop
    // doesn't run, which keeps std::ranges::max from an empty list.
    for (int columns = 1; rows > 1 && columns * m_measures.leastCell() < width; ++columns) {
        const double tried = columns * m_measures.leastCell();
        const bool holdsEach = std::ranges::max(needs) <= tried;
        if (holdsEach && CellGrid::inColumns(needs, tried, columns).rows <= rows) width = tried;
    }
    return width;
}

double PanelArranger::leastWidthOf(const Group& group, int rows) const {
    // The 24 are the 20 that placeCard adds to the title and the 4 it leaves at the right, so a
    // card of this width has room for its head control and the least meters. Change them together.
    const double head = textWidth(group.title, static_cast<int>(m_measures.largestText)) + 24 +
                        kHeadMeter * static_cast<double>(group.meters.size()) + headWidthOf(group);
    return std::max(innerWidthOf(group, rows) + 2 * kBesideKnobs, head);
}

/// On the fewest pages, which are equally full.
std::optional<PanelArranger::Deck> PanelArranger::deckFor(const std::vector<Group>& all,
                                                          QSizeF room) const {
    // There is one gap less than there are cards, hence the one added to the length. With gaps of
    // 8, a length of 900 takes 908 / 228 = 3 cards of 220; four would need 904.
    const auto fit = [gap = m_measures.cardGap](double length, double card) {
        return static_cast<int>((length + gap) / (card + gap));
    };
    std::optional<Deck> best;
    // More rows make a card higher but often narrower. A later try must save a page to replace an
    // earlier one, so equal counts keep the fewest rows.
    for (int inner = 1; inner <= kMostRows; ++inner) {
        double width = 0.0;
        for (const Group& group : all) width = std::max(width, leastWidthOf(group, inner));
        const double height =
            m_measures.cardHead + inner * m_measures.cellHeight(m_measures.leastKnob) + kBelowKnobs;
        const int columns = fit(room.width(), width), rows = fit(room.height(), height);
        if (columns < 1 || rows < 1) continue;
        const int pages = divideUp(all.size(), columns * rows);
        if (best && best->pages <= pages) continue;
        // Nine cards where 4 by 2 fit need 2 pages, and are split into 5 and 4 instead of 8 and 1.
        // Five take 2 rows, for which 3 columns are enough, so the cards get wider.
        const auto onPage = static_cast<std::size_t>(divideUp(all.size(), pages));
        const int usedRows = divideUp(onPage, columns);
        best = Deck{inner, divideUp(onPage, usedRows), usedRows, pages};
    }
    return best;
}

/// Returns where they end.
double PanelArranger::placeCards(const std::vector<Group>& all, const Deck& deck, QRectF room) {
    const double gap = m_measures.cardGap;
    const double width = (room.width() + gap) / deck.columns - gap;
    const double frame = m_measures.cardHead + kBelowKnobs;
    const QSizeF inner(width - 2 * kBesideKnobs, (room.height() + gap) / deck.rows - gap - frame);

    // All cards have knobs of one size.
    std::vector<CellGrid> grids;
    // Each grid is made with the knob that the one before came out with, and the final one goes to
    // all of them below. A group without members has no say in it.
    double knob = grown(m_measures.sharedKnob);
    for (const Group& group : all) {
        std::optional<CellGrid> grid;
        for (int rows = deck.innerRows; rows > 0 && !grid; --rows) {
            grid = CellGrid::inRows(needsOf(group.members), inner, rows, knob, m_measures);
        }
        // Wide cells may span the columns of this width less well than those of the least one.
        if (!grid) {
            const QSizeF least(innerWidthOf(group, deck.innerRows), inner.height());
            grid =
                CellGrid::inRows(needsOf(group.members), least, deck.innerRows, knob, m_measures);
        }
        grids.push_back(grid.value());
        if (!group.members.empty()) knob = grid->knob;
    }
    // A card with fewer rows than the deck may allow a knob that is too high for the others. As
    // all cards are equally high, it gives way until `innerRows` cells fit.
    while (knob > m_measures.leastKnob &&
           deck.innerRows * m_measures.cellHeight(knob) > inner.height()) {
        --knob;
    }
    const double height =
        frame + std::min(inner.height(), deck.innerRows * (m_measures.cellHeight(knob) +
                                                           PanelMeasures::dots(knob)));
    // Cards move down by half of what is spare beyond the height of a head: with 94 spare and a
    // head of 54 they start 20 lower, with 50 they stay at the top.
    const double spare = room.height() + gap - deck.rows * (height + gap);
    const double top = room.y() + std::round(std::max(0.0, spare - m_measures.cardHead) / 2);

    const auto firstPage = static_cast<int>(layout.pages.size());
    const int onPage = divideUp(all.size(), deck.pages);
    for (int i = 0; i < std::ssize(all); ++i) {
        // Must split the cards as deckFor did. With 5 on a page in 3 columns, index 8 is the
        // fourth on its page: column 0, row 1, on the second of these pages.
        const int column = i % onPage % deck.columns, row = i % onPage / deck.columns;
        grids[i].knob = knob;
        placeCard(all[i], grids[i],
                  {room.x() + column * (width + gap), top + row * (height + gap), width, height},
                  firstPage + i / onPage);
        // A page is named at its first card. A lone page gets no name, which leaves `layout.pages`
        // empty for arrangeCards.
        if (i % onPage == 0 && firstPage + deck.pages > 1) {
            const auto last = std::min<std::size_t>(i + onPage, all.size()) - 1;
            layout.pages << pageName(all[i].title, all[last].title, last == i + 1u);
        }
    }
    return top + deck.rows * (height + gap) - gap + 2;
}

void PanelArranger::placeCard(const Group& group, const CellGrid& grid, const QRectF& place,
                              int page) {
    const bool hasSwitch =
        group.head >= 0 && m_content.controls[group.head].kind == Control::Switch;
    // The index of the switch in the head, carried by the card, its controls and its meters; -1
    // without a head or when it is another kind of control.
    const int toggle = hasSwitch ? group.head : -1;
    layout.cards.push_back({group.title, place, page, toggle});
    placeGrid(group.members, grid,
              place.adjusted(kBesideKnobs, m_measures.cardHead, -kBesideKnobs, -kBelowKnobs), page);
    for (const std::size_t i : group.members) layout.cells[i].toggle = toggle;

    // The head is filled from the right: its control, then the meters.
    const double title = textWidth(group.title, static_cast<int>(m_measures.largestText)) + 20;
    double right = place.right() - 4;
    const auto meters = static_cast<double>(group.meters.size());
    const auto take = [&](PanelCell& cell, double width) {
        right -= width;
        cell.place = {right, place.y(), width, m_measures.cardHead};
        cell.page = page;
        cell.toggle = toggle;
        cell.isHead = true;
    };
    if (group.head >= 0) {
        // What the title and the least widths of the meters leave. A control that is no switch
        // asks for half as much again as it needs, but gets no more than this.
        const double free = right - place.x() - title - meters * kHeadMeter;
        const double wanted = hasSwitch ? headWidthOf(group) : 1.5 * headWidthOf(group);
        take(layout.cells[group.head], std::min(wanted, free));
    }
    if (group.meters.empty()) return;
    // Three meters with 480 left get 160 each. A single one stops at 220, and the rest stays free
    // beside the title.
    const double width = std::min(kWidestHeadMeter, (right - place.x() - title) / meters);
    // Last to first, as `take` works from the right, so that they stand in their own order from
    // left to right.
    for (auto i = group.meters.rbegin(); i != group.meters.rend(); ++i) {
        take(layout.meters[*i], width);
    }
}

/// None where two aren't enough.
std::optional<int> PanelArranger::rowsOfShared(const Indexes& shared, double width) const {
    if (shared.empty()) return 0;
    for (const int rows : {1, 2}) {
        const QSizeF room(width, rows * m_measures.cellHeight(m_measures.leastKnob));
        // Only the least knob is tested. placeShared asks for a larger one in the same number of
        // rows and counts on getting a grid.
        if (CellGrid::inRows(needsOf(shared), room, rows, m_measures.leastKnob, m_measures)) {
            return rows;
        }
    }
    return std::nullopt;
}

void PanelArranger::placeShared(Indexes shared, QRectF room, int rows) {
    if (shared.empty()) return;
    const bool isStacked = rows == 1 && stackLists(shared, room);
    std::vector<double> needs = needsOf(shared);
    if (rows == 1) {
        // Cells grow up to a width that suits their texts in full size.
        std::vector<double> wanted = needs;
        // Leaving growth aside, a sharedCell of 123 turns a need of 80 into 123 and one of 120
        // into 150. If the sum is too wide, the least needs stand and share the whole width.
        for (double& want : wanted) want = std::max(grown(m_measures.sharedCell), 1.25 * want);
        const double width = std::accumulate(wanted.begin(), wanted.end(), 0.0);
        if (width <= room.width()) {
            if (!isStacked) room.moveLeft(room.center().x() - width / 2);
            room.setWidth(width);
            needs = wanted;
        }
    }
    const double knob = grown(m_measures.sharedKnob);
    placeGrid(shared, CellGrid::inRows(needs, room.size(), rows, knob, m_measures).value(), room);
}

/// Two lists lie on top of each other with their labels beside them, if all their texts fit so.
/// Takes them out of `shared`, and their place out of `room`.
bool PanelArranger::stackLists(Indexes& shared, QRectF& room) {
    constexpr double kLabel = 50.0;
    Indexes lists, knobs;
    double width = m_measures.listWidth;
    for (const std::size_t i : shared) {
        const bool isList = m_content.controls[i].kind == Control::List;
        (isList ? lists : knobs).push_back(i);
        if (!isList) width += needOf(i);
    }
    const auto fits = [&](std::size_t i) {
        return textWidth(layout.cells[i].label, static_cast<int>(m_measures.leastText)) <= kLabel &&
               m_textNeeds[i] + kLabel + 16 <= m_measures.listWidth;
    };
    // The knobs must still fit beside the lists. Two lists of a tablet need a height of 116, more
    // than the 104 of a row of least knobs.
    const bool hasRoom = width <= room.width() && 2 * m_measures.listHeight <= room.height();
    if (lists.size() != 2 || !hasRoom || !std::ranges::all_of(lists, fits)) return false;
    double top = room.center().y() - m_measures.listHeight;
    for (const std::size_t i : lists) {
        layout.cells[i].isBeside = true;
        layout.cells[i].place = {room.x(), top, m_measures.listWidth, m_measures.listHeight};
        top += m_measures.listHeight;
    }
    room.setLeft(room.x() + m_measures.listWidth);
    shared = knobs;
    return true;
}
