#pragma once

#include <QMarginsF>
#include <QSizeF>
#include <algorithm>
#include <cmath>

/// The design's measures of a panel, in pixels, on a tablet and on a small screen.
struct PanelMeasures {
    QSizeF size;          // in the window that the design shows
    double foldedHeight;  // the same below the folded chain
    std::size_t mostBelowTiles;

    // What stays free around the controls.
    QMarginsF pedal;
    QMarginsF tall;  // with treadles and faders, which need the string's room
    QMarginsF amp;   // around window and controls together
    QMarginsF rack;

    double leastKnob;
    double knobs[5];  // for 1 to 5 rows
    double ampKnob;
    double gap;      // between knobs, where there is room
    double band;     // the width of a fader
    double treadle;  // the least width of one beside other controls
    double meterHeight;
    double arrows;  // the room for turning pages

    double cardGap;
    double cardHead;    // from a card's upper edge to its knobs
    double sharedKnob;  // of what all cards share, and the largest one in a card
    double sharedCell;
    double listWidth;  // with its label beside it
    double listHeight;

    double switchSize;
    double stringHeight;  // above the panel's lower edge
    double amplitude;
    double stringGap;  // between the wave and the controls
    double windowGap;

    double leastText;  // of a label
    double largestText;
    double textBase;

    double leastCell() const { return leastKnob + 6; }
    /// The height of a knob with its label and its value.
    double cellHeight(double knob) const {
        const double text = std::clamp(std::round(textBase + knob / 20), leastText, largestText);
        return knob + 2 * std::round(text * 1.47);
    }
    /// How far the dots of a stepped knob stand out, towards the row above.
    static double dots(double knob) { return std::round(knob / 11); }
};

// clang-format off
inline constexpr PanelMeasures kTabletPanel = {
    .size = {1160, 401}, .foldedHeight = 535, .mostBelowTiles = 24,
    .pedal = {300, 26, 40, 12}, .tall = {300, 24, 40, 24}, .amp = {294, 18, 18, 30}, .rack = {226, 12, 11, 12},
    .leastKnob = 62, .knobs = {156, 92, 76, 72, 62}, .ampKnob = 92,
    .gap = 14, .band = 56, .treadle = 200, .meterHeight = 40, .arrows = 64,
    .cardGap = 8, .cardHead = 54, .sharedKnob = 78, .sharedCell = 123, .listWidth = 252, .listHeight = 58,
    .switchSize = 104, .stringHeight = 87, .amplitude = 63, .stringGap = 17, .windowGap = 22,
    .leastText = 14, .largestText = 18, .textBase = 11};
inline constexpr PanelMeasures kCompactPanel = {
    .size = {712, 201}, .foldedHeight = 295, .mostBelowTiles = 8,
    .pedal = {176, 12, 14, 6}, .tall = {176, 10, 14, 10}, .amp = {153, 10, 7, 7}, .rack = {156, 5, 6, 5},
    .leastKnob = 55, .knobs = {78, 62, 55, 55, 55}, .ampKnob = 58,
    .gap = 10, .band = 47, .treadle = 110, .meterHeight = 30, .arrows = 58,
    .cardGap = 6, .cardHead = 44, .sharedKnob = 55, .sharedCell = 90, .listWidth = 190, .listHeight = 46,
    .switchSize = 60, .stringHeight = 38, .amplitude = 20, .stringGap = 11, .windowGap = 10,
    .leastText = 13, .largestText = 15, .textBase = 10.2};
// clang-format on
