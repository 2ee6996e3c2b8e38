import QtQuick
import Voxari

// One control of an effect, as its parameter wants it: knob, switch, list, fader, treadle or read-out.
//   panel       the EffectPanel it belongs to
//   shownPage   the page that is shown
Loader {
    id: root
    required property var model
    required property int index
    required property EffectPanel panel
    required property int shownPage
    property color arcColor: Theme.light
    property color capColor: Theme.ink
    property var enamel
    property bool live: true
    property real headroom: 0      // of its place, left to others
    readonly property rect place: model.place
    // As on the knobs beside it.
    readonly property int lettering: Theme.size(Math.max(14, Math.min(18, Math.round(11 + model.diameter / 20))),
                                                Math.max(13, Math.min(15, Math.round(10.2 + model.diameter / 20))))
    readonly property bool held: item?.pressed ?? false

    onHeldChanged: panel.held(held)
    Component.onDestruction: if (held) panel.held(false)

    x: place.x; y: place.y + headroom
    width: place.width; height: place.height - headroom
    visible: model.page < 0 || model.page === shownPage
    sourceComponent: {
        switch (model.control) {
        case EffectPanel.Switch: return toggle
        case EffectPanel.List: return list
        case EffectPanel.Fader: return fader
        case EffectPanel.Treadle: return treadle
        case EffectPanel.ReadOut: return readOut
        default: return knob
        }
    }

    Component {
        id: knob
        Knob {
            // A stepped knob holds its stops, a smooth one a position on its span.
            readonly property bool stepped: root.model.control === EffectPanel.SteppedKnob
            label: root.model.label
            touchedLabel: root.model.wholeLabel
            value: stepped ? root.model.value : root.model.position
            valueText: root.model.valueText
            stops: root.model.stops
            defaultValue: stepped ? root.model.defaultValue : root.model.defaultPosition
            centred: root.model.control === EffectPanel.CentredKnob
            diameter: root.model.diameter
            arcColor: root.arcColor
            capColor: root.capColor
            live: root.live
            onMoved: (to) => stepped ? root.panel.setValue(root.index, to) : root.panel.setPosition(root.index, to)
        }
    }
    Component {
        id: toggle
        ToggleSwitch {
            label: root.model.isHead ? "" : root.model.label
            valueText: root.model.valueText
            Accessible.name: root.model.wholeLabel
            on: root.model.lit
            live: root.live
            diameter: root.model.isHead ? bodyHeight : root.model.diameter
            textSize: root.lettering
            bodyWidth: root.model.isHead ? Theme.size(71, 54) : Math.min(Theme.size(80, 50), root.width - 10)
            onClicked: root.panel.flip(root.index)
        }
    }
    Component {
        id: list
        Item {
            BodyText {
                visible: root.model.isBeside && !root.model.isHead
                x: 8
                width: field.x - x - 4
                anchors.verticalCenter: parent.verticalCenter
                text: root.model.label
                size: Theme.size(17, 14)
                color: root.live ? Theme.text : Theme.soft
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 12
            }
            ListField {
                id: field
                x: root.model.isBeside ? Theme.size(62, 60) : Math.max(3, (parent.width - 320) / 2)
                width: parent.width - x - (root.model.isBeside ? Theme.size(12, 8) : root.model.isHead ? Theme.size(10, 6) : x)
                height: parent.height
                fieldHeight: root.model.isHead ? Theme.size(44, 38) : root.model.isBeside ? Theme.size(50, 44) : Theme.size(56, 47)
                label: root.model.isBeside || root.model.isHead ? "" : root.model.label
                title: root.model.wholeLabel
                diameter: root.model.diameter
                textSize: root.lettering
                value: root.model.value
                values: root.model.stops
                texts: root.model.texts
                live: root.live
                ofEffect: true
                onPicked: (to) => root.panel.setValue(root.index, to)
            }
        }
    }
    Component {
        id: fader
        Fader {
            label: root.model.label
            valueText: root.model.valueText
            captioned: true
            handleSize: Math.min(48, root.width - 9)
            centred: true
            mark: 0.5
            value: root.model.position
            defaultValue: root.model.defaultPosition
            color: root.arcColor
            groundColor: root.capColor
            live: root.live
            onMoved: (to) => root.panel.setPosition(root.index, to)
        }
    }
    Component {
        id: treadle
        Treadle {
            label: root.model.label
            valueText: root.model.valueText
            value: root.model.value
            hinged: root.panel.category !== "MOD"
            enamel: root.enamel
            live: root.live
            onMoved: (to) => root.panel.setValue(root.index, to)
        }
    }
    Component {
        id: readOut
        ReadOut {
            label: root.model.label
            valueText: root.model.valueText
            diameter: root.model.diameter
            textSize: root.lettering
            live: root.live
        }
    }
}
