import QtQuick
import Voxari

// A level slider. The whole track takes the touch, the handle doesn't jump to the finger, and moving
// away from the track makes it finer.
//   value          0 to 1; the answer to moved() comes back by the binding
//   defaultValue   where a double tap returns; NaN: nowhere
//   stops          the only values it takes, if any
//   runs           by itself, as the place in a song, which doesn't move the handle below a finger
//   label, valueText   not drawn: for the top bar while it is held
//   handleSize, groundColor (of what lies below, for the gap around the handle)
//   track          an item of one's own in place of the line, such as a BlockMeter
ValueControl {
    id: root
    property real defaultValue: NaN
    property list<real> stops
    property alias runs: touch.runs
    property real handleSize: 48
    property color groundColor: Theme.stage
    property Component track: line
    readonly property real handleX: touch.value * (width - handleSize) + handleSize / 2

    implicitWidth: 300
    implicitHeight: Math.max(Theme.touch, handleSize)
    pressed: touch.pressed
    onNudged: (way) => touch.nudge(way)
    Keys.onLeftPressed: nudged(-0.01)
    Keys.onRightPressed: nudged(0.01)

    Component {
        id: line
        Item {
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width; height: 8; radius: 4
                color: Theme.rule
            }
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: root.handleX; height: 8; radius: 4
                color: Theme.light
            }
        }
    }
    Loader {
        anchors.fill: parent
        sourceComponent: root.track
    }
    Pick {
        width: root.handleSize + 8
        height: width
        x: root.handleX - width / 2
        y: (root.height - height) / 2
        haloColor: root.groundColor
        haloWidth: 4
        color: root.pressed ? "#FFF6E2" : Theme.light
    }
    SliderTouch {
        id: touch
        anchors.fill: parent
        value: root.value
        defaultValue: root.defaultValue
        stops: root.stops
        handleLength: root.handleSize
        onMoved: (value) => root.moved(value)
    }
    FocusFrame { active: root.visualFocus; outside: Theme.size(4, 2) }    // as far as the top bar has room
}
