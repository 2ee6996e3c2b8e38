import QtQuick
import Voxari

// The frame around the control that the keyboard or a foot controller has chosen. Lies in it.
//   around    the radius of the control itself
//   outside   how far it goes beyond the control: as far as the next one, unless there is less room
Rectangle {
    id: root
    property real around: 8
    property real outside: Theme.cardGap

    anchors.fill: parent
    anchors.margins: -outside
    radius: around + outside
    color: "transparent"
    border { color: Theme.text; width: 4 }
}
