#include "screens/chain/PanelArranger.h"

#include <numeric>

PanelArranger::PanelArranger(const std::vector<PanelControl>& controls, bool compact)
    : m_controls(controls), m_is(compact ? kCompactPanel : kTabletPanel), m_compact(compact) {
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
    layout.pages = std::max(1, static_cast<int>((others.size() + m_is.onPage - 1) / m_is.onPage));
    if (layout.pages == 1) return placeRows(others, room, rows, maxKnob);
    room.setWidth(room.width() - m_is.arrows);
    for (int page = 0; page < layout.pages; ++page) {
        const auto from = others.begin() + page * static_cast<long>(m_is.onPage);
        const auto to = std::min(from + static_cast<long>(m_is.onPage), others.end());
        placeRows({from, to}, room, rows, maxKnob, page);
    }
}

/// Returns the room that is left.
QRectF PanelArranger::placeTall(const Indexes& tall, QRectF room, bool alone) {
    const auto count = static_cast<double>(tall.size());
    const bool isTreadle = m_controls[tall.front()].kind == Control::Treadle;
    double width = isTreadle ? m_is.treadle : m_is.band * count;
    if (alone) width = isTreadle ? room.width() : std::min(room.width(), 1.5 * width);
    const bool isFirst = tall.front() == 0;
    const double left = alone     ? room.x() + (room.width() - width) / 2
                        : isFirst ? room.x()
                                  : room.right() - width;
    for (std::size_t i = 0; i < tall.size(); ++i) {
        const double from = left + static_cast<double>(i) * width / count;
        layout.cells[tall[i]].place = {from, room.y(), width / count, room.height()};
    }
    const double taken = width + 2 * m_is.gap;
    return {isFirst ? room.x() + taken : room.x(), room.y(), room.width() - taken, room.height()};
}

/// In equal cells that fill the room; a last row with fewer keeps the columns of the others.
void PanelArranger::placeRows(const Indexes& which, QRectF room, int rows, double maxKnob,
                              int page) {
    if (which.empty()) return;
    const auto columns = (which.size() + static_cast<std::size_t>(rows) - 1) / rows;
    const double width = room.width() / static_cast<double>(columns);
    const double height = room.height() / rows;
    double knob = std::round(std::min(maxKnob, width - m_is.gap));
    while (knob + captionBelow(knob, m_compact) > height) --knob;
    const double used = knob + captionBelow(knob, m_compact);
    for (std::size_t i = 0; i < which.size(); ++i) {
        const auto column = static_cast<double>(i % columns);
        const auto row = static_cast<double>(i / columns);
        PanelCell& cell = layout.cells[which[i]];
        cell.knob = knob;
        cell.page = page;
        cell.place = {room.x() + column * width, room.y() + row * height + (height - used) / 2,
                      width, used};
    }
}
