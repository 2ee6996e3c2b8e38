import QtQuick
import Voxari

// The panel of a pitch pedal: that of any effect, with the interval named above the treadle.
//   panel   the EffectPanel behind it
EffectEditor {
    id: root
    property rect treadlePlace
    property real interval: 0
    property int entries: 9
    property bool harmony: false

    aboveTreadle: display.height + Theme.gap2

    Repeater {
        model: root.panel
        Item {
            id: row
            required property var model
            Binding { target: root; property: "treadlePlace"; value: row.model.place; when: row.model.control === EffectPanel.Treadle }
            Binding { target: root; property: "interval"; value: row.model.value; when: row.model.control === EffectPanel.SteppedKnob }
            Binding { target: root; property: "entries"; value: row.model.stops.length; when: row.model.control === EffectPanel.SteppedKnob }
            Binding { target: root; property: "harmony"; value: row.model.value >= 1; when: row.model.control === EffectPanel.Switch }
        }
    }
    IntervalDisplay {
        id: display
        objectName: "intervalDisplay"
        x: root.treadlePlace.x + (root.treadlePlace.width - width) / 2
        y: root.treadlePlace.y
        width: Math.min(implicitWidth, root.treadlePlace.width)
        value: root.interval
        harmony: root.harmony
        entries: root.entries
    }
}
