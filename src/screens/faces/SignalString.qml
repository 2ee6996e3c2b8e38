import QtQuick
import Voxari

// The string of light on its way between faces.
Item {
    height: Theme.size(12, 10)

    Rectangle {
        anchors.fill: parent
        color: Theme.light
        opacity: 0.1
    }
    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        height: 3
        color: Theme.light
    }
}
