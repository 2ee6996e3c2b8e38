/*
 * Distributes cells of given least widths over rows and finds the largest knob that suits them. A
 * single row is divided freely, while several rows keep to common columns, where a wide cell spans
 * more than one. The knob is chosen last, as it depends on both the width of a plain cell and the
 * number of rows really used.
 */
#include "screens/chain/layout/CellGrid.h"

#include <functional>
#include <numeric>

namespace {

constexpr double kRounding = 1e-6;

/// A single row has no columns to keep to: wide cells get what they need, the others share the
/// rest.
std::optional<CellGrid> inOneRow(std::span<const double> needs, double width) {
    if (std::accumulate(needs.begin(), needs.end(), 0.0) > width + kRounding) return std::nullopt;
    // From the widest down, each need above the equal share is taken out and the rest is shared
    // again. For 300 pixels and needs of 150, 60 and 60, the share drops from 100 to 75, giving
    // cells of 150, 75 and 75.
    std::vector<double> widest(needs.begin(), needs.end());
    std::ranges::sort(widest, std::greater());
    CellGrid grid;
    grid.rows = 1;
    auto sharing = static_cast<double>(needs.size());
    for (const double need : widest) {
        grid.unit = width / sharing;
        if (need <= grid.unit) break;
        width -= need;
        --sharing;
    }
    double left = 0.0;
    for (const double need : needs) {
        grid.cells.push_back({0, left, std::max(need, grid.unit)});
        left += grid.cells.back().width;
    }
    return grid;
}

}  // namespace

CellGrid CellGrid::inColumns(std::span<const double> needs, double width, int columns) {
    CellGrid grid;
    grid.unit = width / columns;
    // Starts as if a row were full, so that the first cell opens row 0.
    int column = columns;
    for (const double need : needs) {
        const int span =
            std::clamp(static_cast<int>(std::ceil(need / grid.unit - kRounding)), 1, columns);
        if (column + span > columns) {
            column = 0;
            ++grid.rows;
        }
        grid.cells.push_back({grid.rows - 1, column * grid.unit, span * grid.unit});
        column += span;
    }
    return grid;
}

std::optional<CellGrid> CellGrid::inRows(std::span<const double> needs, QSizeF room, int rows,
                                         double maxKnob, const PanelMeasures& measures) {
    // An empty grid counts as a success, with no rows and a knob of 0.
    if (needs.empty()) return CellGrid();
    if (std::ranges::max(needs) > room.width() + kRounding) return std::nullopt;
    std::optional<CellGrid> grid;
    if (rows == 1) grid = inOneRow(needs, room.width());
    const auto most = static_cast<int>(room.width() / measures.leastCell() + kRounding);
    // The fewest columns come first, so the first grid that fits has the widest plain cells.
    for (int columns = 1; rows > 1 && !grid && columns <= most; ++columns) {
        CellGrid tried = inColumns(needs, room.width(), columns);
        if (tried.rows <= rows) grid = std::move(tried);
    }
    if (grid && grid->chooseKnob(room.height() / grid->rows, maxKnob, measures)) return grid;
    return std::nullopt;
}

bool CellGrid::chooseKnob(double rowHeight, double maxKnob, const PanelMeasures& measures) {
    knob = std::max(measures.leastKnob, std::round(std::min(maxKnob, unit - measures.gap)));
    while (measures.cellHeight(knob) > rowHeight + kRounding) {
        if (knob <= measures.leastKnob) return false;
        --knob;
    }
    return true;
}
