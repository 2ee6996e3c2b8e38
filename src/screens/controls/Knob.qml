import QtQuick
import Voxari

// A knob with its label and the text of its value. The whole cell is the touch area.
//   touchedLabel      its name in the top bar
//   value, from, to   in the parameter's own unit; the answer to moved() comes back by the binding
//   stops             the values of a stepped knob, in order; empty: smooth
//   centred           the arc of light grows from the middle
//   defaultValue      the preset's value: a small dot, and where a double tap returns; NaN: none
//   live              false while its effect is off: it still turns, without light
//   captioned         false: whoever uses it shows label and value elsewhere
//   diameter          of the knob; the cell may be wider
//   arcColor, capColor, textSize   as the panel wants them; on enamel the cap is Theme.ink
ValueControl {
    id: root
    property real from: 0
    property real to: 1
    property list<real> stops
    property bool centred: false
    property real defaultValue: NaN
    property bool live: true
    property bool captioned: true
    property real diameter: Theme.size(92, 78)
    property color arcColor: Theme.light
    property color capColor: Theme.floor
    property int textSize: Theme.size(Math.max(14, Math.min(18, Math.round(11 + diameter / 20))),
                                       Math.max(13, Math.min(15, Math.round(10.2 + diameter / 20))))
    readonly property real line: Math.round(textSize * 1.47)

    implicitWidth: Math.max(diameter, Theme.touch)
    implicitHeight: Math.max(diameter + 2 * line, Theme.touch)
    pressed: touch.pressed
    onNudged: (way) => {
        touch.nudge(way)
        Touched.show(touchedLabel, valueText)
    }
    Keys.onPressed: (event) => {
        const steps = { [Qt.Key_Up]: 0.01, [Qt.Key_Right]: 0.01, [Qt.Key_Down]: -0.01, [Qt.Key_Left]: -0.01,
                        [Qt.Key_PageUp]: 0.1, [Qt.Key_PageDown]: -0.1 }
        if (!(event.key in steps)) return
        nudged(steps[event.key] * (event.modifiers & Qt.ShiftModifier ? 0.1 : 1))
        event.accepted = true
    }

    KnobDial {
        id: dial
        // Room for the dots of the stops.
        readonly property real room: root.stops.length > 1 ? Math.ceil(root.diameter * 0.1) : 0
        width: root.diameter + 2 * room
        height: width
        x: (root.width - width) / 2
        y: -room
        diameter: root.diameter
        position: touch.position
        origin: root.centred ? 0.5 : 0
        presetPosition: isNaN(root.defaultValue) || root.stops.length > 1 ? -1 : touch.positionOf(root.defaultValue)
        stops: root.stops.length
        arcColor: root.live ? root.arcColor : Theme.faint
        pickColor: root.live ? Theme.light : Theme.soft
        capColor: root.pressed && Theme.knobGlow ? Theme.glow : root.capColor
    }
    Caption {
        visible: root.captioned
        y: root.diameter
        label: root.label
        valueText: root.valueText
        textSize: root.textSize
        live: root.live
    }
    KnobTouch {
        id: touch
        anchors.fill: parent
        value: root.value
        from: root.from
        to: root.to
        stops: root.stops
        defaultValue: root.defaultValue
        method: Theme.knobMethod
        dial: Qt.rect((width - root.diameter) / 2, 0, root.diameter, root.diameter)
        onMoved: (value) => root.moved(value)
    }
    Loader {
        active: touch.pressed
        sourceComponent: ValueBubble {
            control: touch
            finger: touch.finger
            text: root.valueText
        }
    }
    Loader {
        active: touch.guide.length > 0
        sourceComponent: GuideLines { control: touch; lines: touch.guide }
    }
    FocusFrame { active: root.visualFocus }
}
