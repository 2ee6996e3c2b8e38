import QtQuick
import Voxari

// The string of light on its way between faces, with picks that point where the sound goes.
//   thickness   3 through the chain, 4 through a panel
//   picks       their places along it, in pixels
Item {
    id: root
    property real thickness: 3
    property var picks: []
    property color color: Theme.light

    height: Theme.size(12, 10)

    Rectangle {
        anchors.fill: parent
        color: root.color
        opacity: 0.1
    }
    Rectangle {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        height: root.thickness
        color: root.color
    }
    Repeater {
        model: root.picks
        Pick {
            required property real modelData
            width: Theme.size(13, 11); height: width
            x: modelData - width / 2
            anchors.verticalCenter: parent.verticalCenter
            direction: 90
            color: root.color
        }
    }
}
