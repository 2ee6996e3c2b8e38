#pragma once

#include <vector>

// Where the effects of the chain stand in their row, and what dragging one of them means. All in
// pixels, from the left edge of the row.

/// The left edge of each tile. They share the room evenly; a row that is too long for it keeps
/// `minGap` and scrolls.
std::vector<double> stripLayout(const std::vector<double>& widths, double room, double minGap);

/// The place that a dragged tile takes: its own, or the next one in the direction of `left`, its
/// left edge now, once that is nearer.
int reorderStep(const std::vector<double>& widths, double room, double minGap, int place,
                double left);

/// Whether a tile that is held counts as on: 0 lies on the string, 1 is lifted off. In between it
/// stays as it was, so that a trembling finger switches once.
bool dragToggle(double lift, bool isOn);
