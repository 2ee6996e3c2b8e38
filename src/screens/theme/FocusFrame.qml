import QtQuick
import Voxari

// The frame around the control that the keyboard or a foot controller has chosen. Lies in it, and is
// made when it is first needed.
//   active    the control is chosen
//   around    the radius of the control itself
//   outside   how far it goes beyond the control: as far as the next one, unless there is less room
Loader {
    id: root
    property real around: 8
    property real outside: Theme.cardGap

    anchors.fill: parent
    sourceComponent: Rectangle {
        anchors { fill: parent; margins: -root.outside }
        radius: root.around + root.outside
        color: "transparent"
        border { color: Theme.text; width: 4 }
    }
}
