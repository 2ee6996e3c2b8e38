import QtQuick
import QtQuick.Templates as T
import Voxari

// Switches an effect on and off: the pick itself, filled or as an outline.
//   on           the answer to clicked() comes back by the binding
//   plateColor   of the disc below it, where it lies on enamel
T.AbstractButton {
    id: root
    property bool on: false
    property color plateColor: "transparent"
    property real size: Theme.size(104, 60)

    implicitWidth: Math.round(size * 1.18)
    implicitHeight: implicitWidth
    opacity: enabled ? 1 : 0.38
    focusPolicy: Qt.StrongFocus
    text: on ? "On" : "Off"
    Accessible.description: text

    background: Rectangle {
        radius: width / 2
        color: root.plateColor
        FocusFrame { active: root.visualFocus; around: root.width / 2 }
    }
    contentItem: Item {
        Pick {
            anchors.fill: parent
            size: root.size * (root.pressed ? 0.93 : 1)
            color: root.on ? Theme.light : root.plateColor
            borderColor: Theme.light
            borderWidth: root.on ? 0 : Theme.size(4, 3)
        }
        BodyText {
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.verticalCenter: parent.verticalCenter
            anchors.verticalCenterOffset: -0.125 * root.size
            text: root.text
            color: root.on ? Theme.ink : Theme.light
            size: Math.round(root.size * (root.pressed ? 0.21 : 0.225))
        }
    }
}
