/*
 * Lays out the controls of a panel as one block. Tall controls take a strip at one side, and the
 * others fill rows of equal cells in the room that is left, over several pages when they are too
 * many for one. The constructor makes one cell per control, so a control's index is also that of
 * its cell, and the index lists handed from step to step rely on this. Tall controls are placed
 * first because the rows are counted from the room they leave.
 */
#include "screens/chain/PanelArranger.h"

#include <numeric>

// The controls are held by reference, so the vector has to outlive the arranger and keep its
// order.
PanelArranger::PanelArranger(const std::vector<PanelControl>& controls, bool compact)
    : m_controls(controls), m_measures(compact ? kCompactPanel : kTabletPanel), m_compact(compact) {
    for (const PanelControl& control : controls) {
        layout.cells.emplace_back().label = control.label;
    }
}

PanelArranger::Indexes PanelArranger::controlsThat(bool (*match)(Control)) const {
    Indexes found;
    for (std::size_t i = 0; i < m_controls.size(); ++i) {
        if (match(m_controls[i].kind)) found.push_back(i);
    }
    return found;
}

void PanelArranger::arrange(QRectF room, int rows, double maxKnob) {
    const Indexes tall = controlsThat([](Control kind) { return isTallControl(kind); });
    const Indexes others = controlsThat([](Control kind) { return !isTallControl(kind); });
    if (!tall.empty()) room = placeTall(tall, room, others.empty());
    // Reads the room at the time of the call, as capacity() does with room and rows, so later
    // changes to them count.
    const auto inRow = [&] { return static_cast<std::size_t>(room.width() / m_measures.band); };
    // Beside something tall the rows are short, but there may be more of them.
    const double least = m_measures.cardKnob + captionBelow(m_measures.cardKnob, m_compact);
    // With 12 controls and 5 in a row, 3 rows are wanted; a tablet room 400 high has space for 400
    // / 104 = 3. The rows asked for are raised by this, not lowered.
    const auto wanted = static_cast<int>(others.size() / std::max<std::size_t>(inRow(), 1) + 1);
    if (!tall.empty())
        rows = std::max(rows, std::min(wanted, static_cast<int>(room.height() / least)));
    // At least 1, or the page count would divide by zero and the page loop would not advance.
    const auto capacity = [&] {
        return std::clamp<std::size_t>(inRow() * static_cast<std::size_t>(rows), 1,
                                       m_measures.onPage);
    };
    if (others.size() <= capacity()) return placeRows(others, room, rows, maxKnob);
    // The arrows take their width before the capacity is counted again. On a tablet, 860 pixels
    // hold 15 in a row, but the remaining 796 hold 14.
    room.setWidth(room.width() - m_measures.arrows);
    const std::size_t onPage = capacity();
    layout.pages = static_cast<int>((others.size() + onPage - 1) / onPage);
    for (std::size_t i = 0; i < others.size(); i += onPage) {
        const std::size_t end = std::min(i + onPage, others.size());
        const Indexes page(others.begin() + static_cast<long>(i),
                           others.begin() + static_cast<long>(end));
        placeRows(page, room, rows, maxKnob, static_cast<int>(i / onPage));
    }
}

/// Returns the room that is left.
QRectF PanelArranger::placeTall(const Indexes& tall, QRectF room, bool alone) {
    const auto count = static_cast<double>(tall.size());
    // The first tall control decides for all of them: treadles share one fixed width, while faders
    // get a band each.
    const bool isTreadle = m_controls[tall.front()].kind == Control::Treadle;
    double width = isTreadle ? m_measures.treadle : m_measures.band * count;
    if (alone) width = isTreadle ? room.width() : std::min(room.width(), 1.5 * width);
    // The strip goes left if the panel's first control is in it, otherwise right.
    const bool isFirst = tall.front() == 0;
    const double left = alone     ? room.x() + (room.width() - width) / 2
                        : isFirst ? room.x()
                                  : room.right() - width;
    for (std::size_t i = 0; i < tall.size(); ++i) {
        const double from = left + static_cast<double>(i) * width / count;
        layout.cells[tall[i]].place = {from, room.y(), width / count, room.height()};
    }
    const double taken = width + 2 * m_measures.gap;
    return {isFirst ? room.x() + taken : room.x(), room.y(), room.width() - taken, room.height()};
}

/// In equal cells that fill the room; a last row with fewer keeps the columns of the others. What
/// is left over goes to lists, which have more to say.
void PanelArranger::placeRows(const Indexes& which, QRectF room, int rows, double maxKnob,
                              int page) {
    if (which.empty()) return;
    // Rounded up: 7 controls in 2 rows make 4 columns and leave 1 cell spare.
    const auto columns = (which.size() + static_cast<std::size_t>(rows) - 1) / rows;
    const double width = room.width() / static_cast<double>(columns);
    const double height = room.height() / rows;
    double knob = std::round(std::min(maxKnob, width - m_measures.gap));
    while (knob + captionBelow(knob, m_compact) > height) --knob;
    const double used = knob + captionBelow(knob, m_compact);
    std::size_t spare = columns * static_cast<std::size_t>(rows) - which.size();
    std::size_t at = 0;
    for (const std::size_t i : which) {
        // A list in the last column stays narrow, since a second cell would run past the row's
        // end.
        const bool isWide = spare > 0 && width < m_measures.listWidth / 2 &&
                            m_controls[i].kind == Control::List && at % columns + 1 < columns;
        const std::size_t cells = isWide ? 2 : 1;
        PanelCell& cell = layout.cells[i];
        cell.knob = knob;
        cell.page = page;
        cell.place = {room.x() + static_cast<double>(at % columns) * width + 1,
                      room.y() + static_cast<double>(at / columns) * height + (height - used) / 2,
                      static_cast<double>(cells) * width - 2, used};
        spare -= cells - 1;
        at += cells;
    }
}
