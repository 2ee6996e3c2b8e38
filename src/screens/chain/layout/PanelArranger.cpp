/*
 * Gives controls and meters their places, either on one page with the largest possible knobs or
 * spread over named pages. Both ways begin with an empty layout, take the meters off the top, then
 * the faders and treadles off one side, and hand what remains to a CellGrid. The one-page attempt
 * returns false when something doesn't fit and may leave a half-filled layout, which the next
 * attempt clears. Widths are derived from the texts that have to be shown.
 */
#include "screens/chain/layout/PanelArranger.h"

#include <QFontMetricsF>
#include <numeric>

namespace {

constexpr double kLargestKnob = 156.0;  // however large the window is
constexpr int kLeastText = 12;
constexpr double kAroundText = 10.0;
constexpr double kAroundListText = 44.0;  // its frame and its arrow
// A longer text doesn't widen its cell any further. It is also the least room beside tall controls
// in which pages are laid out.
constexpr double kWidestCell = 220.0;
constexpr double kLeastBand = 47.0;
constexpr double kLeastMeter = 104.0;
constexpr double kWidestMeter = 320.0;
constexpr double kWidestPitch = 1.75;  // of rows, in heights of their cells

std::vector<std::size_t> upTo(std::size_t count) {
    std::vector<std::size_t> all(count);
    std::iota(all.begin(), all.end(), std::size_t{0});
    return all;
}

// Measures the widest of the texts, so that the cell need not change with the value. With a widest
// text of 50, a list needs 94, a read-out 70 and any other control 60.
double needOfTexts(const PanelControl& control) {
    double widest = 0.0;
    const bool isList = control.kind == Control::List;
    for (const QString& text : control.texts) {
        widest = std::max(widest, textWidth(text, isList ? kLeastText + 1 : kLeastText));
    }
    const bool isFramed = control.kind == Control::ReadOut;
    return widest + (isList ? kAroundListText : isFramed ? 2 * kAroundText : kAroundText);
}

}  // namespace

double textWidth(const QString& text, int size) {
    QFont font("Inter");
    font.setPixelSize(size);
    font.setWeight(QFont::Bold);
    return std::ceil(QFontMetricsF(font).horizontalAdvance(text));
}

PanelArranger::PanelArranger(const PanelContent& content, const PanelMeasures& measures,
                             double growth)
    : m_content(content), m_measures(measures), m_growth(growth) {
    // Text needs are measured for tall controls too, which keeps m_textNeeds in step with the
    // indexes of the controls.
    for (std::size_t i = 0; i < content.controls.size(); ++i) {
        const Control kind = content.controls[i].kind;
        (kind == Control::Fader || kind == Control::Treadle ? m_tall : m_others).push_back(i);
        m_textNeeds.push_back(needOfTexts(content.controls[i]));
    }
}

// Has to run before needOf(), which reads the labels from the cells made here.
void PanelArranger::startAnew() {
    layout = {};
    for (const PanelControl& control : m_content.controls) {
        layout.cells.emplace_back().label = control.wholeLabel();
    }
    for (const PanelControl& meter : m_content.meters) {
        layout.meters.emplace_back().label = meter.wholeLabel();
    }
}

double PanelArranger::grown(double knob) const {
    return std::min(kLargestKnob, std::round(knob * m_growth));
}

double PanelArranger::needOf(std::size_t control) const {
    const double label = textWidth(layout.cells[control].label, kLeastText) + kAroundText - 2;
    return std::clamp(std::max(label, m_textNeeds[control]), m_measures.leastCell(), kWidestCell);
}

std::vector<double> PanelArranger::needsOf(const Indexes& which) const {
    std::vector<double> needs;
    for (const std::size_t i : which) needs.push_back(needOf(i));
    return needs;
}

bool PanelArranger::arrangeRows(QRectF room, int mostRows, double maxKnob, int preferredRows) {
    startAnew();
    const double top = room.top();
    const std::vector<double> needs = needsOf(m_others);
    // What the others would like to have in one row; tall controls may widen into what is beyond
    // it. The limit of grown() holds for this width as well.
    const double inOneRow = grown(m_measures.sharedCell) * static_cast<double>(needs.size());
    room = placeMeters(upTo(layout.meters.size()), room);
    room = placeTall(room, inOneRow);
    // The tall controls need more than there is, even at their least width.
    if (room.width() < 0) return false;

    std::optional<CellGrid> best;
    const auto merit = [&](const CellGrid& grid) {
        // A larger knob wins; among equal knobs, the row count closest to the preferred one. With
        // 2 preferred, a knob of 64 in 3 rows beats 60 in 2, but at 60 each the 2 rows win. On a
        // full tie the earlier try, with fewer rows allowed, stays.
        return std::pair(grid.knob, -std::abs(grid.rows - preferredRows));
    };
    for (int rows = 1; rows <= mostRows; ++rows) {
        auto grid = CellGrid::inRows(needs, room.size(), rows, grown(maxKnob), m_measures);
        if (grid && (!best || merit(*grid) > merit(*best))) best = std::move(grid);
    }
    if (!best) return false;
    placeGrid(m_others, *best, room);
    // Without other controls the grid is empty, with knob and rows at 0, so the height is reckoned
    // as for one row of the largest knob.
    const double knob = m_others.empty() ? grown(maxKnob) : best->knob;
    const int rows = std::max(1, best->rows);
    // The first part is what the meters took from the top.
    m_usedHeight = room.top() - top + rows * m_measures.cellHeight(knob) +
                   (rows - 1) * PanelMeasures::dots(knob);
    return true;
}

void PanelArranger::arrangePages(QRectF room) {
    startAnew();
    // Taken off before anything is placed, so that meters and tall controls stay clear of the
    // arrows too.
    room.setWidth(room.width() - m_measures.arrows);
    room = placeMeters(upTo(layout.meters.size()), room);
    // Asking for the whole width on behalf of the others presses the tall controls to their least
    // width.
    const QRectF beside = placeTall(room, room.width());
    if (beside.width() >= kWidestCell) return addPages(m_others, beside);

    // Faders that leave no room beside them get pages of their own.
    const auto onPage = static_cast<std::size_t>(std::max(1.0, room.width() / kLeastBand));
    // A last page with fewer faders keeps this width: in a room of 470, 12 faders make pages of 10
    // and 2, all 47 wide. These places replace those set by placeTall().
    const double width = room.width() / static_cast<double>(std::min(onPage, m_tall.size()));
    for (std::size_t i = 0; i < m_tall.size(); ++i) {
        if (i % onPage == 0) layout.pages << "Bands";
        PanelCell& cell = layout.cells[m_tall[i]];
        cell.page = static_cast<int>(i / onPage);
        cell.place = {room.x() + static_cast<double>(i % onPage) * width, room.y(), width,
                      room.height()};
    }
    addPages(m_others, room);
}

/// All pages keep the same rows and columns, also a last one that is not full.
void PanelArranger::addPages(const Indexes& which, const QRectF& room) {
    const auto count = [](double length, double one) {
        return std::max(1, static_cast<int>(length / one));
    };
    // Counted with the least knob, so that chooseKnob() can find a size for the rows of a page
    // wherever at least one such row fits.
    const int onPage = count(room.height(), m_measures.cellHeight(m_measures.leastKnob));
    const std::vector<double> needs = needsOf(which);
    const int most = count(room.width(), m_measures.leastCell());
    // Starts with as many columns as possible. If even these take more rows than a page has, they
    // are kept and the rows are cut into pages.
    CellGrid all = CellGrid::inColumns(needs, room.width(), most);
    // What fits on one page spreads over it.
    for (int columns = 1; columns < most && all.rows <= onPage; ++columns) {
        // Goes up from one column and stops at the first count that fits, which has the widest
        // cells.
        CellGrid wider = CellGrid::inColumns(needs, room.width(), columns);
        if (wider.rows > onPage) continue;
        all = std::move(wider);
        break;
    }
    for (int first = 0; first < all.rows; first += onPage) {
        CellGrid grid = all;
        grid.cells.clear();
        // Not the rows left for this page: 5 rows at 2 a page make three pages, and the last keeps
        // the spacing of 2 rows for its single one.
        grid.rows = std::min(onPage, all.rows);
        grid.chooseKnob(room.height() / grid.rows, m_measures.sharedKnob, m_measures);
        Indexes members;
        for (std::size_t i = 0; i < which.size(); ++i) {
            CellGrid::Cell cell = all.cells[i];
            cell.row -= first;
            if (cell.row < 0 || cell.row >= onPage) continue;
            grid.cells.push_back(cell);
            members.push_back(which[i]);
        }
        // The page's number is the count of names so far, so its name must be added afterwards.
        // Pages of faders that came before are counted in.
        placeGrid(members, grid, room, static_cast<int>(layout.pages.size()));
        layout.pages << (first == 0 ? "Main" : "More");
    }
}

QRectF PanelArranger::placeMeters(const Indexes& meters, QRectF room) {
    if (meters.empty()) return room;
    // Never 0, even in a room without width. 500 pixels hold 4 in a row, so 6 meters take two
    // rows, each meter 125 wide.
    const auto inRow = std::clamp<std::size_t>(
        static_cast<std::size_t>(std::max(0.0, room.width()) / kLeastMeter), 1, meters.size());
    const double width = std::min(kWidestMeter, room.width() / static_cast<double>(inRow));
    const double left = room.center().x() - width * static_cast<double>(inRow) / 2;
    for (std::size_t i = 0; i < meters.size(); ++i) {
        layout.meters[meters[i]].place = {
            left + static_cast<double>(i % inRow) * width,
            room.y() + static_cast<double>(i / inRow) * m_measures.meterHeight, width,
            m_measures.meterHeight};
    }
    // The last meter is in the lowest row, so its lower edge clears them all.
    room.setTop(layout.meters[meters.back()].place.bottom() + 4);
    return room;
}

/// They take what the others don't want, but no less than their least width.
QRectF PanelArranger::placeTall(QRectF room, double forOthers) {
    if (m_tall.empty()) return room;
    const auto count = static_cast<double>(m_tall.size());
    const bool isTreadle = m_content.controls[m_tall.front()].kind == Control::Treadle;
    const double gap = m_others.empty() ? 0.0 : m_measures.gap;
    const double band = m_measures.band;
    // Faders may shrink below their usual band when two of the smallest cells would not fit beside
    // them.
    const bool isTight = band * count + gap + 2 * m_measures.leastCell() > room.width();
    const double least = isTreadle ? m_measures.treadle * m_growth : isTight ? kLeastBand : band;
    const double most = isTreadle ? room.width() : 1.5 * band;
    // The least width wins over the others' wishes. In 1000 pixels with a gap of 14, others that
    // want 500 and a band of 56, six faders get 486 / 6 = 81 each, just below the most of 84.
    const double width = std::max(least, std::min(most, (room.width() - gap - forOthers) / count));
    const double taken = width * count;

    const bool isFirst = m_tall.front() == 0;
    const double left = m_others.empty() ? room.center().x() - taken / 2
                        : isFirst        ? room.x()
                                         : room.right() - taken;
    for (std::size_t i = 0; i < m_tall.size(); ++i) {
        layout.cells[m_tall[i]].place = {left + static_cast<double>(i) * width, room.y(), width,
                                         room.height()};
    }
    // Whole pixels; the small addition keeps a rounding error from costing one. It can be
    // negative, which arrangeRows() takes as a failure.
    const double rest = std::floor(room.width() - taken - gap + 1e-6);
    // Measured from the right edge, so that the fraction cut off widens the gap beside the tall
    // controls.
    return {isFirst ? room.right() - rest : room.x(), room.y(), rest, room.height()};
}

void PanelArranger::placeGrid(const Indexes& which, const CellGrid& grid, const QRectF& room,
                              int page) {
    const double height = m_measures.cellHeight(grid.knob);
    // Rows spread over the height, but not without limit: two rows of 100 in a room of 500 are 175
    // apart instead of 250, and the block of 350 is centred with 75 above and below.
    const double pitch = std::min(room.height() / grid.rows, kWidestPitch * height);
    const double top = room.center().y() - pitch * grid.rows / 2;
    for (std::size_t i = 0; i < which.size(); ++i) {
        // The grid's cells must be in the order of `which`, one for each index.
        const CellGrid::Cell& at = grid.cells[i];
        PanelCell& cell = layout.cells[which[i]];
        cell.knob = grid.knob;
        cell.page = page;
        cell.place = {room.x() + at.left + 1, top + at.row * pitch + (pitch - height) / 2,
                      at.width - 2, height};
    }
}
