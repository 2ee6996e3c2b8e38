import QtQuick
import QtQuick.Templates as T
import Voxari

// A switch: the pick tips to the lit side. Give it a whole cell; all of it takes the touch.
//   on                 the answer to clicked() comes back by the binding
//   label, valueText   below it, as with a knob; leave them empty in a list of settings
//   live               false while its effect is off
//   bodyWidth, bodyHeight, diameter (of the knobs beside it, so that the labels stand in line)
T.AbstractButton {
    id: root
    property bool on: false
    property string label
    property string valueText
    property bool live: true
    property real bodyWidth: Theme.size(80, 60)
    property real bodyHeight: Math.round(bodyWidth * 0.54)
    property real diameter: label ? Theme.size(92, 58) : bodyHeight
    property int textSize: Theme.size(16, 13)
    readonly property real line: Math.round(textSize * 1.47)

    implicitWidth: Math.max(bodyWidth, Theme.touch)
    implicitHeight: Math.max(Theme.touch, label ? diameter + 2 * line : 0)
    opacity: enabled ? 1 : 0.38
    focusPolicy: Qt.StrongFocus
    Accessible.name: label
    Accessible.description: valueText || (on ? "On" : "Off")
    z: visualFocus ? 1 : 0
    onOnChanged: if (activeFocus && label) Touched.show(label, valueText || (on ? "On" : "Off"))

    background: Item {
        FocusFrame { active: root.visualFocus; around: root.bodyHeight / 2 }
    }
    contentItem: Item {
        Rectangle {
            id: body
            anchors.horizontalCenter: parent.horizontalCenter
            y: ((root.label ? root.diameter : parent.height) - height) / 2
            width: root.bodyWidth
            height: root.bodyHeight
            radius: height / 2
            color: root.on ? (root.live ? Theme.light : Theme.soft) : "#08070A"
            border { color: root.on ? color : root.pressed ? Theme.soft : Theme.faint; width: 2 }

            Pick {
                width: Math.round(parent.height * 0.66)
                height: width
                anchors.verticalCenter: parent.verticalCenter
                x: root.on ? parent.width - width - 0.21 * parent.height : 0.19 * parent.height
                direction: root.on ? 90 : 270
                color: root.on ? Theme.ink : Theme.soft
                Behavior on x { NumberAnimation { duration: Theme.pressTime } }
            }
        }
        Caption {
            visible: root.label !== ""
            y: root.diameter
            label: root.label
            valueText: root.valueText || (root.on ? "On" : "Off")
            textSize: root.textSize
            live: root.live
        }
    }
}
