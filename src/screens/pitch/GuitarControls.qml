import QtQuick
import QtQuick.Layouts
import Voxari

// Guitar modelling while it plays: guitar, pickup and tone set, five bands, mix and level.
ColumnLayout {
    id: root
    required property EffectPanel panel
    required property GuitarGuide guide
    readonly property real fieldHeight: Theme.size(56, 47)

    spacing: Theme.gap2

    // In a narrow window the lists need a row of their own.
    GridLayout {
        id: choices
        Layout.fillHeight: false
        columns: root.width < 480 ? 1 : 2
        columnSpacing: Theme.gap2
        rowSpacing: Theme.gap2
        RowLayout {
            spacing: Theme.gap2
            ListField {
                Layout.fillWidth: true
                Layout.preferredWidth: 150
                title: "Guitar"
                texts: root.guide.guitars
                value: root.guide.guitar
                live: root.panel.on
                ofEffect: true
                onPicked: (index) => root.guide.chooseGuitar(index)
            }
            ListField {
                Layout.fillWidth: true
                Layout.preferredWidth: 150
                title: "Pickup"
                texts: root.guide.pickups
                value: root.guide.pickup
                live: root.panel.on
                ofEffect: true
                onPicked: (index) => root.guide.choosePickup(index)
            }
        }
        RowLayout {
            Layout.fillWidth: choices.columns === 1
            spacing: Theme.gap2
            Repeater {
                model: ["A", "B"]
                PushButton {
                    required property int index
                    required property string modelData
                    Layout.preferredWidth: root.fieldHeight
                    Layout.preferredHeight: root.fieldHeight
                    Accessible.name: "Tone set " + modelData
                    text: modelData
                    on: root.guide.toneSet === index
                    onClicked: {
                        root.guide.chooseToneSet(index)
                        Touched.show("Tone set", modelData)
                    }
                }
            }
            PushButton {
                readonly property bool resumes: root.guide.isAnalysed && !root.guide.plays
                objectName: "analyse"
                Layout.fillWidth: true
                Layout.preferredWidth: Theme.size(200, 140)
                Layout.preferredHeight: root.fieldHeight
                text: resumes ? "Play" : "Analyse my guitar"
                textSize: Theme.smallText
                look: root.guide.isAnalysed && root.guide.plays ? "plain" : "next"
                onClicked: resumes ? root.guide.play() : root.guide.begin()
            }
        }
    }
    BodyText {
        Layout.fillWidth: true
        visible: text !== ""
        text: !root.guide.isAnalysed ? "Your guitar isn't analysed yet with this pickup."
            : !root.guide.plays ? "The model stands by: you hear your own guitar." : ""
        size: Theme.smallText
        color: Theme.light
        elide: Text.ElideRight
    }
    Item {
        id: knobs
        // The face stands above the knobs where there is room, else beside them.
        readonly property bool isHigh: height > Theme.size(260, 190)
        readonly property real from: isHigh ? 0 : face.width + Theme.gap2
        readonly property real cell: (width - from) / 7
        readonly property real diameter: Math.min(Theme.size(110, 72), cell - 6, height - Theme.size(50, 40))
        Layout.fillWidth: true
        Layout.fillHeight: true

        GuitarPanel {
            id: face
            width: knobs.isHigh ? parent.width : Math.max(64, parent.width / 6)
            height: knobs.isHigh ? parent.height - knobs.diameter - Theme.size(50, 40) - Theme.gap4 : parent.height
            guitar: root.guide.guitars[root.guide.guitar]
            on: root.panel.on
        }
        Repeater {
            model: root.panel
            Knob {
                required property var model
                required property int index
                // The rows begin with the two lists; the bands stand from low to high.
                readonly property int column: [-1, -1, 3, 4, 2, 1, 0, 5, 6][index] ?? -1
                visible: column >= 0
                x: knobs.from + column * knobs.cell
                y: (parent.height - height) / (knobs.isHigh ? 1 : 2)
                width: knobs.cell
                diameter: knobs.diameter
                label: model.wholeLabel
                value: model.position
                valueText: model.valueText
                defaultValue: model.defaultPosition
                centred: model.control === EffectPanel.CentredKnob
                arcColor: face.enamel.line
                capColor: Theme.riser
                live: root.panel.on
                onMoved: (to) => root.panel.setPosition(index, to)
            }
        }
    }
}
