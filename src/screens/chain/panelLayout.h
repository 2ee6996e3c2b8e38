#pragma once

#include <QRectF>
#include <QString>
#include <vector>

#include "effects/frame/ParamRow.h"

// Finds a place on a panel for any number of controls, from 1 to 57 and more.

/// What is to be placed, in the order of the parameters.
struct PanelControl {
    QString label;
    Control kind = Control::Knob;
};

enum class PanelForm {
    Pedal,  // one row on enamel
    Amp,    // one row below a window
    Rack,   // name and switch in a column, the controls beside it
};

/// The place of one control. All of it takes the touch.
struct PanelCell {
    QRectF place;
    double knob = 0.0;      // diameter, also for the switches and lists beside knobs
    QString label;          // shorter in a card, whose title says the rest
    int page = -1;          // below 0: on every page
    bool isHead = false;    // in a card's corner, without a label
    int toggle = -1;        // the control that is this card's switch: while it is off, all is dark
    bool isBeside = false;  // a list with its label at the left
};

/// A group of controls whose labels repeat with a number: "Tap 1 Time", "Tap 1 Level"...
struct PanelCard {
    QString title;
    QRectF place;
    int page = 0;
    std::size_t member = 0;  // one of its controls
};

struct PanelLayout {
    std::vector<PanelCell> cells;  // one for each control
    std::vector<PanelCard> cards;
    int pages = 1;
};

/// Whether it needs the height of the whole panel.
constexpr bool isTallControl(Control kind) {
    return kind == Control::Fader || kind == Control::Treadle;
}
PanelForm panelForm(std::size_t controls, bool isAmp, bool compact);
/// Whether the panel needs the room of the chain's tiles.
bool foldsChain(std::size_t controls, bool compact);
/// `panel` is the size without the lip. Nothing lies over anything else, nor over the column with
/// name and foot switch.
PanelLayout arrangePanel(const std::vector<PanelControl>& controls, PanelForm form, QSizeF panel,
                         bool compact);
