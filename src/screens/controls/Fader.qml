import QtQuick
import Voxari

// An upright fader. The whole track takes the touch; the handle doesn't jump to the finger.
//   value          0 to 1, 1 at the top; the answer to moved() comes back by the binding
//   defaultValue   where a double tap returns; NaN: nowhere
//   mark           a line across the track, such as 0 dB; below 0: none
//   centred        light from the mark to the handle, for the bands of an equaliser
//   label, valueText   shown below it with captioned, and in the top bar while it is held
//   rightPadding   room at the right that takes the touch too, for meters
//   live           false while its effect is off
//   color, groundColor (of what lies below, for the gap around the handle)
ValueControl {
    id: root
    property real defaultValue: NaN
    property list<real> stops
    property real mark: -1
    property bool centred: false
    property bool captioned: false
    property real rightPadding: 0
    property bool live: true
    property color color: Theme.light
    property color groundColor: Theme.stage
    property real handleSize: 48
    property int textSize: Theme.size(14, 12)
    readonly property real availableWidth: width - rightPadding
    readonly property real trackHeight: height - (captioned ? 3 * textSize : 0)
    readonly property real handleY: (1 - touch.value) * (trackHeight - handleSize) + handleSize / 2
    readonly property real markY: (1 - mark) * (trackHeight - handleSize) + handleSize / 2

    implicitWidth: Theme.touch
    implicitHeight: 214
    pressed: touch.pressed
    onNudged: (way) => touch.nudge(way)
    Keys.onUpPressed: nudged(0.01)
    Keys.onDownPressed: nudged(-0.01)

    Rectangle {
        x: Math.round((root.availableWidth - width) / 2)
        width: 8; height: root.trackHeight; radius: 4
        color: "#08070A"
        border { color: Theme.rule; width: 1 }
    }
    Rectangle {
        visible: root.centred
        x: Math.round((root.availableWidth - width) / 2)
        y: Math.min(root.handleY, root.markY)
        width: 4; height: Math.abs(root.handleY - root.markY)
        color: root.live ? root.color : Theme.faint
    }
    Rectangle {
        visible: root.mark >= 0
        x: Math.round((root.availableWidth - width) / 2)
        y: Math.round(root.markY - 1)
        width: 28; height: 2
        color: Theme.soft
    }
    Pick {
        width: root.handleSize + 8
        height: width
        x: (root.availableWidth - width) / 2
        y: root.handleY - height / 2
        direction: 90
        haloColor: root.groundColor
        haloWidth: 4
        color: root.live ? root.color : Theme.soft
    }
    Column {
        visible: root.captioned
        y: root.trackHeight + 4
        width: parent.width
        BodyText {
            width: parent.width
            text: root.label
            size: root.textSize
            color: root.live ? Theme.text : Theme.soft
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
        }
        BodyText {
            width: parent.width
            text: root.valueText
            size: root.textSize
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            weight: Font.Bold
            color: root.live ? Theme.light : Theme.soft
            horizontalAlignment: Text.AlignHCenter
        }
    }
    SliderTouch {
        id: touch
        width: parent.width
        height: root.trackHeight
        vertical: true
        value: root.value
        defaultValue: root.defaultValue
        stops: root.stops
        handleLength: root.handleSize
        onMoved: (value) => root.moved(value)
    }
    FocusFrame { active: root.visualFocus }
}
