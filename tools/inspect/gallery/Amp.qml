import QtQuick
import Voxari

// An amplifier's panel: its window of light above a row of controls.
Rectangle {
    id: root
    property bool on: true
    color: Theme.stage
    Component.onCompleted: Theme.compact = Qt.binding(() => width < 1000)

    Face {
        id: panel
        x: Theme.size(104, 78); y: Theme.size(276, 200)
        width: parent.width - x - Theme.margin
        height: Theme.size(410, 207)
        key: "Night Harbour"; category: "Amp"; figure: "crunch"
        form: Face.Panel
        on: root.on
        radius: Theme.panelRadius
        lip: Theme.panelLip

        TitleText { x: Theme.size(34, 18); y: Theme.size(26, 10); width: 200; wrapMode: Text.Wrap; text: "Night Harbour"; size: Theme.panelTitle }
        FootSwitch {
            x: Theme.size(25, 12); y: Theme.size(253, 127)
            on: root.on
            plateColor: root.on ? "#2B2632" : Theme.floor
            onClicked: root.on = !root.on
        }
        Face {
            x: Theme.size(300, 176); y: Theme.size(18, 10)
            width: Theme.size(842, 526); height: Theme.size(186, 74)
            key: panel.key; category: "Amp"; figure: "crunch"
            form: Face.Window
            on: root.on
            radius: Theme.size(16, 12)
        }
        Row {
            x: Theme.size(301, 156); y: Theme.size(226, 94)
            spacing: Theme.size(14, 10)
            Repeater {
                model: [["Gain", 0.58], ["Bass", 0.46], ["Middle", 0.66], ["Treble", 0.55], ["Presence", 0.4], ["Master", 0.7]]
                Knob {
                    required property var modelData
                    diameter: Theme.size(92, 58)
                    label: modelData[0]
                    value: modelData[1]
                    valueText: (10 * value).toFixed(1)
                    arcColor: panel.enamel.line
                    capColor: panel.enamel.mid
                    live: root.on
                    onMoved: (to) => value = to
                }
            }
            ToggleSwitch { width: Theme.size(92, 58); on: true; live: root.on; label: "Bright"; onClicked: on = !on }
            ListField { width: Theme.size(100, 66); live: root.on; label: "Voice"; texts: ["Full", "Tight"]; onPicked: (to) => value = to }
        }
    }
}
