/*
 * Gathers controls whose labels begin with the same numbered name into cards, sets the cards in a
 * grid that may run over several pages, and puts the remaining controls in a strip below. The
 * grouping comes first and can turn the whole arrangement down before the layout is touched, so a
 * caller can still use another one. A card's head is looked up both when the cards are measured
 * and when they are filled. Knobs in cards and in the strip are placed by the same row code as in
 * a plain block.
 */
#include <QRegularExpression>

#include "screens/chain/PanelArranger.h"

// The cards of a PanelArranger.

std::vector<PanelArranger::Group> PanelArranger::groups(Indexes& rest) const {
    // Takes "Tap 1" from "Tap 1 Time" and from "Tap 1" alone; "Tap 1b" or a label that begins with
    // a digit doesn't match and gives an empty title.
    static const QRegularExpression numbered("^(\\D+ \\d+)( |$)");
    std::vector<Group> found;
    for (std::size_t i = 0; i < m_controls.size(); ++i) {
        const QString title = numbered.match(m_controls[i].label).captured(1);
        const auto same = std::ranges::find(found, title, &Group::title);
        if (title.isEmpty()) {
            rest.push_back(i);
        } else if (same == found.end()) {
            found.push_back({title, {i}});
        } else {
            same->members.push_back(i);
        }
    }
    const auto isPoor = [](const Group& group) { return group.members.size() < 3; };
    // All or nothing: at least two groups, with three or more members each. One group with two
    // members is enough to give up the cards.
    if (found.size() < 2 || std::ranges::any_of(found, isPoor)) return {};
    return found;
}

bool PanelArranger::arrangeCards(QRectF room) {
    Indexes shared;
    const std::vector<Group> all = groups(shared);
    if (all.empty()) return false;
    std::size_t most = 1;
    for (const Group& group : all) {
        // The head stands beside the title and needs no cell in the row. Groups have at least
        // three members, so this can't go below zero.
        most = std::max(most, group.members.size() - (headOf(group) >= 0));
    }

    const double gap = m_measures.cardGap;
    const double least = static_cast<double>(most) * m_measures.cardCell + gap;
    const double height = m_measures.cardHead + m_measures.cardKnob +
                          captionBelow(m_measures.cardKnob, m_compact) + 5;
    const double below = shared.empty() ? 0
                                        : m_measures.sharedKnob +
                                              captionBelow(m_measures.sharedKnob, m_compact) + gap;
    // n cards have n - 1 gaps between them, hence the one added to the length: three cards of 224
    // with gaps of 8 need 688, and 696 / 232 = 3.
    const auto fit = [&](double length, double card) {
        return std::max<std::size_t>(1, static_cast<std::size_t>((length + gap) / (card + gap)));
    };
    const std::size_t rows = fit(room.height() - below, height);
    // Tried at full width first; the arrows take their room only if the cards don't fit on one
    // page.
    const bool isOnePage = fit(room.width(), least) * rows >= all.size();
    if (!isOnePage) room.setWidth(room.width() - m_measures.arrows);
    // No more columns than cards, so that a few cards grow to fill the width.
    const std::size_t columns = std::min(all.size(), fit(room.width(), least));
    const std::size_t onPage = columns * rows;
    layout.pages = static_cast<int>((all.size() + onPage - 1) / onPage);

    const double width = (room.width() + gap) / static_cast<double>(columns) - gap;
    for (std::size_t i = 0; i < all.size(); ++i) {
        // With 3 columns and 2 rows, card 10 is the fifth on page 1: 10 % 6 = 4, which is column 1
        // in row 1.
        const auto column = static_cast<double>(i % onPage % columns);
        const auto row = static_cast<double>(i % onPage / columns);
        placeCard(
            all[i],
            {room.x() + column * (width + gap), room.y() + row * (height + gap), width, height},
            static_cast<int>(i / onPage));
    }
    // The rows of the first page, which is the fullest. The strip below has one place for all
    // pages, so it must clear that one.
    const auto used = static_cast<double>(std::min(rows, (all.size() + columns - 1) / columns));
    room.setTop(room.y() + used * (height + gap));
    placeShared(shared, room);
    return true;
}

/// What stands in the card's corner: the control that has nothing but the group's name ("Tap 1"),
/// or its switch "Tap 1 On". -1: nothing.
int PanelArranger::headOf(const Group& group) const {
    for (const std::size_t i : group.members) {
        // Skips the title and the space after it; for a label that is just the title, nothing is
        // left.
        const QString rest = m_controls[i].label.mid(group.title.size() + 1);
        const Control kind = m_controls[i].kind;
        const bool isSwitch = kind == Control::Switch && (rest.isEmpty() || rest == u"On");
        if (isSwitch || (kind == Control::List && rest.isEmpty())) return static_cast<int>(i);
    }
    return -1;
}

void PanelArranger::placeCard(const Group& group, QRectF place, int page) {
    layout.cards.push_back({group.title, place, page, group.members.front()});
    const int head = headOf(group);
    const bool hasSwitch =
        head >= 0 && m_controls[static_cast<std::size_t>(head)].kind == Control::Switch;
    Indexes rest;
    for (const std::size_t i : group.members) {
        PanelCell& cell = layout.cells[i];
        // Every member is given the index of the switch, the switch itself included.
        if (hasSwitch) cell.toggle = head;
        // Shortens the cell's copy only. headOf() reads the labels in m_controls, which must stay
        // whole for it.
        cell.label = cell.label.mid(group.title.size() + 1);
        if (static_cast<int>(i) != head) rest.push_back(i);
    }
    if (head >= 0) {
        PanelCell& cell = layout.cells[static_cast<std::size_t>(head)];
        const double width = hasSwitch ? 1.5 * m_measures.cardHead : 0.62 * place.width();
        cell.isHead = true;
        cell.page = page;
        cell.place = {place.right() - width - 4, place.y(), width, m_measures.cardHead};
    }
    place.setTop(place.y() + m_measures.cardHead);
    // Set after the top, because setTop() keeps the lower edge and so changes the height.
    place.setHeight(m_measures.cardKnob + captionBelow(m_measures.cardKnob, m_compact));
    placeRows(rest, place, 1, m_measures.cardKnob, page);
}

/// Lists lie on top of each other, beside larger knobs.
void PanelArranger::placeShared(const Indexes& shared, QRectF room) {
    Indexes lists, knobs;
    for (const std::size_t i : shared) {
        (m_controls[i].kind == Control::List ? lists : knobs).push_back(i);
    }
    const std::size_t stacked = 2;
    // Centres the stack on the strip: one list starts half its height above the middle, two or
    // more start a whole height above.
    const double top = room.center().y() - static_cast<double>(std::min(stacked, lists.size())) *
                                               m_measures.listHeight / 2;
    for (std::size_t i = 0; i < lists.size(); ++i) {
        PanelCell& cell = layout.cells[lists[i]];
        cell.isBeside = true;
        cell.place = {room.x() + static_cast<double>(i / stacked) * m_measures.listWidth,
                      top + static_cast<double>(i % stacked) * m_measures.listHeight,
                      m_measures.listWidth, m_measures.listHeight};
    }
    // Three lists fill two columns, so the knobs start two list widths further right.
    room.setLeft(room.x() + static_cast<double>((lists.size() + stacked - 1) / stacked) *
                                m_measures.listWidth);
    // Keeps a few knobs next to the lists instead of spreading them over the whole strip.
    room.setWidth(
        std::min(room.width(), m_measures.sharedCell * static_cast<double>(knobs.size())));
    placeRows(knobs, room, 1, m_measures.sharedKnob);
}
