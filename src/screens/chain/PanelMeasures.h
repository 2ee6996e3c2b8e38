#pragma once

#include <QRectF>
#include <algorithm>
#include <cmath>

#include "screens/chain/panelLayout.h"

/// The design's measures of a panel, in pixels, on a tablet and on a small screen.
struct PanelMeasures {
    QRectF pedal;  // the room of the controls; width and height are what stays free there
    QRectF tall;   // the same for treadles and faders, which need the string's room
    QRectF amp;
    QRectF rack;
    double knobs[5];  // the largest one for 1 to 5 rows
    double ampKnob;
    double band;     // the least width of a fader
    double treadle;  // the width of one beside other controls
    double gap;      // between knobs
    double cardGap;
    double cardHead;  // from a card's upper edge to its knobs
    double cardCell;  // the least width of a control there
    double cardKnob;
    double sharedKnob;  // of what all cards share
    double sharedCell;
    double listWidth;  // with its label beside it
    double listHeight;
    double arrows;  // the room for turning pages
    std::size_t onPage;
};

// clang-format off
inline constexpr PanelMeasures kTabletPanel = {
    .pedal = {300, 26, 40, 167}, .tall = {300, 24, 40, 24}, .amp = {294, 226, 18, 30}, .rack = {226, 12, 11, 12},
    .knobs = {156, 92, 76, 72, 62}, .ampKnob = 92, .band = 56, .treadle = 260, .gap = 14,
    .cardGap = 8, .cardHead = 54, .cardCell = 72, .cardKnob = 62,
    .sharedKnob = 78, .sharedCell = 123, .listWidth = 252, .listHeight = 58, .arrows = 64, .onPage = 60};
inline constexpr PanelMeasures kCompactPanel = {
    .pedal = {176, 12, 14, 69}, .tall = {176, 10, 14, 10}, .amp = {153, 94, 7, 7}, .rack = {156, 6, 6, 6},
    .knobs = {78, 62, 55, 55, 55}, .ampKnob = 58, .band = 47, .treadle = 130, .gap = 10,
    .cardGap = 6, .cardHead = 44, .cardCell = 56, .cardKnob = 50,
    .sharedKnob = 55, .sharedCell = 90, .listWidth = 190, .listHeight = 48, .arrows = 58, .onPage = 24};
// clang-format on

/// The height of label and value below a knob of this size.
inline double captionBelow(double knob, bool compact) {
    const double text = compact ? std::clamp(std::round(10.2 + knob / 20), 13.0, 15.0)
                                : std::clamp(std::round(11.0 + knob / 20), 14.0, 18.0);
    return 2 * std::round(text * 1.47);
}
