import QtQuick
import Voxari

// The controls in all their states, at the places of the design's picture.
Rectangle {
    color: Theme.stage
    Component.onCompleted: Theme.compact = Qt.binding(() => width < 1000)

    component Note: BodyText {
        size: 16
        color: Theme.soft
        weight: Font.Medium
        horizontalAlignment: Text.AlignHCenter
        width: 160
    }
    component Drive: Knob {
        y: 108
        width: 124
        diameter: 120
        label: "Drive"
        value: 0.64
        valueText: (value * 10).toFixed(1)
        defaultValue: 0.305
        onMoved: (to) => value = to
    }

    TitleText { x: 28; y: 18; text: "Knob"; size: 24; color: Theme.light }
    Drive { x: 43 }
    Drive { x: 221; value: 0.71; defaultValue: NaN }
    Drive { x: 399; live: false }
    Drive {
        id: focused
        x: 577; defaultValue: NaN
        Timer { running: true; interval: 100; onTriggered: focused.forceActiveFocus(Qt.TabFocusReason) }
    }
    Drive { x: 755; enabled: false; defaultValue: NaN }
    Drive {
        x: 933; value: 4.3; from: -15; to: 15; centred: true; defaultValue: NaN
        valueText: (value < 0 ? "−" : "+") + Math.abs(value).toFixed(1) + " dB"
    }
    Drive {
        x: 1111; label: "Type"; stops: [0, 0.001, 0.002, 0.003, 0.004]; value: 0.002
        valueText: (Math.round(value * 1000) + 1) + " of 5"
    }
    Repeater {
        model: ["Normal", "Pressed", "Effect off", "Focused", "Disabled", "From the centre", "Stepped"]
        Note {
            required property int index
            required property string modelData
            x: 25 + 178 * index; y: 294
            text: modelData
        }
    }
}
