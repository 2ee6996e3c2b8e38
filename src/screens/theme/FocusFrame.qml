import QtQuick
import Voxari

// The frame around the control that the keyboard or a foot controller has chosen. Lies in it.
//   around   the radius of the control itself
Rectangle {
    id: root
    property real around: 8

    anchors.fill: parent
    anchors.margins: -10
    radius: around + 10
    color: "transparent"
    border { color: Theme.text; width: 4 }
}
