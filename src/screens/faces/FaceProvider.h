#pragma once

#include <QImage>
#include <QSizeF>
#include <QString>

#include "effects/Figure.h"
#include "screens/theme/palette.h"

/// What a face is computed from; nobody draws them one by one.
struct FaceRequest {
    enum Form {
        Tile,    // in the chain and the picker, of any width
        Panel,   // the ground of a whole panel, with the string at `stringY`
        Window,  // an amplifier's light or a cabinet's cones alone
        Wave,    // the figure alone, on nothing; without light when it is off
    };

    QString key;       // of the effect: gives tint, ground and the wave's character
    QString category;  // "Amp", "NG", "FILT", "STOMP", "MOD", "DLY" or "RVB"
    Figure figure = Figure::Other;
    QImage picture;  // the player's own; fills the enamel or the window
    Form form = Tile;
    bool on = true;
    QSizeF size;
    double radius = 16.0;
    double lip = 5.0;          // the deep edge below
    double stringY = -1.0;     // from the top; below 0: as on a tile
    double stringFrom = 0.0;   // a panel's wave begins right of its foot switch
    double amplitude = -1.0;   // below 0: as on a tile
    double stringWidth = 2.7;  // 0: no wave, where controls need the room
    int controls = 0;          // as many dots below the name
    double headroom = 36.0;    // for the name, above an amplifier's window or the dots
    double pixelRatio = 1.0;
};

/// Draws faces once and keeps those used last.
class FaceProvider {
public:
    static QImage face(const FaceRequest& request);
    /// The colours of a category, a step further round the wheel for some effects.
    static Enamel enamel(const QString& key, const QString& category);
};
