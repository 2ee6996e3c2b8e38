import QtQuick
import Voxari

// The face of a reference guitar, computed from its name.
Face {
    property string guitar

    key: "Guitar." + guitar
    category: "MOD"
    figure: "guitar body"
    form: Face.Tile
    radius: Theme.tileRadius
    lip: Theme.tileLip
    stringY: (height - Theme.tileLip) / 2
    stringWidth: Theme.size(3, 2)
    amplitude: height / 3
    fadeTime: Theme.fadeTime
}
