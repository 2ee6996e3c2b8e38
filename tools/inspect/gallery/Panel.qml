import QtQuick
import Voxari

// A panel and a piece of the chain, put together from the parts.
Rectangle {
    id: root
    property bool on: true
    color: Theme.stage
    Component.onCompleted: { Theme.compact = Qt.binding(() => width < 1000); Dialogs.host = this }

    SignalString { x: 84; y: Theme.size(208, 153); width: parent.width - x }
    Row {
        x: 111; y: Theme.size(126, 96)
        spacing: Theme.size(23, 14)
        FaceTile { key: "Quiet Gate"; name: key; category: "NG"; figure: "gate" }
        FaceTile { y: -50; key: "Slow Press"; name: key; category: "NG"; figure: "compressor"; on: false }
        FaceTile { key: "Amber Wah"; name: key; category: "FILT"; figure: "wah" }
        FaceTile { key: "Sun"; name: "Late Sun"; category: "STOMP"; figure: "overdrive"; chosen: true; on: root.on }
        FaceTile { width: Theme.size(170, 118); key: "Night Harbour"; name: key; category: "Amp"; figure: "crunch" }
        FaceTile { width: Theme.size(118, 84); key: "Open Two"; name: key; category: "FILT"; figure: "cabinet 2" }
    }
    Face {
        id: panel
        x: Theme.size(104, 78); y: Theme.size(276, 200)
        width: parent.width - x - Theme.margin
        height: Theme.size(410, 207)
        key: "Sun"; category: "STOMP"; figure: "overdrive"
        form: Face.Panel
        on: root.on
        radius: Theme.panelRadius
        lip: Theme.panelLip
        stringY: Theme.size(314, 163)
        stringFrom: Theme.size(147, 84)
        stringWidth: Theme.size(4, 3)
        amplitude: Theme.size(63, 20)

        TitleText { x: Theme.size(34, 18); y: Theme.size(26, 10); text: "Late Sun"; size: Theme.panelTitle }
        BodyText { x: Theme.size(35, 18); y: Theme.size(90, 44); text: "Overdrive"; size: Theme.labelText; weight: Font.Medium; color: panel.enamel.pale }
        FootSwitch {
            x: Theme.size(25, 12); y: Theme.size(253, 127)
            on: root.on
            plateColor: root.on ? panel.enamel.ground : Theme.floor
            onClicked: root.on = !root.on
        }
        Repeater {
            model: [["Drive", 0.64], ["Tone", 0.45], ["Level", 0.72]]
            Knob {
                required property int index
                required property var modelData
                x: Theme.size(359 + 273 * index, 224 + 174 * index); y: Theme.size(26, 12)
                diameter: Theme.size(156, 78)
                label: modelData[0]
                value: modelData[1]
                valueText: (10 * value).toFixed(1)
                defaultValue: 0.5
                capColor: Theme.ink
                live: root.on
                onMoved: (to) => value = to
            }
        }
    }
}
