#pragma once

#include <optional>
#include <span>
#include <vector>

#include "screens/chain/layout/PanelMeasures.h"

/// Cells in rows, in the order in which they were given. They are equally wide, but for those whose
/// texts need more.
struct CellGrid {
    struct Cell {
        int row;
        double left;
        double width;
    };

    std::vector<Cell> cells;
    int rows = 0;
    double unit = 0.0;  // the width of a plain cell
    double knob = 0.0;

    /// In so many columns and any number of rows; a wide cell spans several. `needs` are the least
    /// widths. The knob is left open.
    static CellGrid inColumns(std::span<const double> needs, double width, int columns);
    /// In up to so many rows, with the largest knobs that fit; none if they would be too small.
    static std::optional<CellGrid> inRows(std::span<const double> needs, QSizeF room, int rows,
                                          double maxKnob, const PanelMeasures& measures);
    /// Chooses the largest knob for rows of that height; false if it would be too small.
    bool chooseKnob(double rowHeight, double maxKnob, const PanelMeasures& measures);
};
