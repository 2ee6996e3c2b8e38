import QtQuick
import Voxari

// The two upright meters beside a fader.
//   leftLevel, rightLevel   0 to 1
//   color   green; red while it records
Item {
    id: root
    property real leftLevel: 0
    property real rightLevel: leftLevel
    property color color: Theme.good
    property real barWidth: 9

    implicitWidth: 2 * barWidth + 3

    Repeater {
        model: 2
        Rectangle {
            required property int index
            x: index * (root.barWidth + 3)
            width: root.barWidth
            height: root.height
            radius: 2
            color: Theme.edge

            Rectangle {
                readonly property real level: Math.max(0, Math.min(1, parent.index ? root.rightLevel : root.leftLevel))
                anchors.bottom: parent.bottom
                width: parent.width
                height: Math.round(level * parent.height)
                radius: 2
                color: root.color
            }
        }
    }
}
