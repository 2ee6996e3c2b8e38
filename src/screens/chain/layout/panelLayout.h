#pragma once

#include <QRectF>
#include <QStringList>
#include <vector>

#include "effects/frame/ParamRow.h"

// Finds a place on a panel of any size for any number of controls, from 1 to 57 and more.

/// A control or a meter that is to be placed.
struct PanelControl {
    QString label;
    Control kind = Control::Knob;
    QString card = {};  // the title of the one it stands in
    bool isHead = false;
    QStringList texts = {};  // what it may show, so that its cell is wide enough

    /// "Tap 1 Time", and "Time" below a title that says the rest.
    QString wholeLabel() const;
    QString labelInCard() const;
};

struct PanelContent {
    std::vector<PanelControl> controls;  // in the order of the parameters
    std::vector<PanelControl> meters = {};
    bool hasWindow = false;  // an amplifier or a cabinet
};

/// What the screen can give to a panel, without its lip.
struct PanelRoom {
    QSizeF size;          // below the chain's tiles
    double foldedHeight;  // below its chips
    bool compact;
};

enum class PanelForm {
    Pedal,  // on enamel, above the string
    Amp,    // below a window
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

struct PanelCard {
    QString title;
    QRectF place;
    int page = 0;
    int toggle = -1;  // as in its cells
};

struct PanelLayout {
    PanelForm form = PanelForm::Pedal;
    bool folds = false;             // it needs the room of the chain's tiles
    std::vector<PanelCell> cells;   // one for each control
    std::vector<PanelCell> meters;  // and one for each meter
    std::vector<PanelCard> cards;
    QStringList pages;  // their names; none where all fits on one
    QRectF room;        // of the controls

    double switchSize = 0.0;  // of the foot switch
    double stringY = 0.0;     // where the string meets it
    double amplitude = 0.0;   // of a pedal's wave; 0: the controls need its room
    QRectF window;            // of an amplifier; empty: the controls need its room
};

/// Nothing lies over anything else, nor over the column with name and foot switch, and no knob is
/// smaller than the least. Where room is short, window and string give way first, then the chain
/// folds, then controls go on pages.
PanelLayout arrangePanel(const PanelContent& content, const PanelRoom& room);
