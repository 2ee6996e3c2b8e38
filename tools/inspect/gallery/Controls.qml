import QtQuick
import Voxari

// The controls in all their states, at the places of the design's picture.
Rectangle {
    color: Theme.stage
    Component.onCompleted: { Theme.compact = Qt.binding(() => width < 1000); Dialogs.host = this }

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

    component Head: TitleText { size: 24; color: Theme.light }
    Head { x: 28; y: 340; text: "Foot switch of a panel" }
    FootSwitch { x: 27; y: 375; on: true; onClicked: on = !on }
    FootSwitch { x: 163; y: 375; on: true; onClicked: on = !on }
    FootSwitch { x: 299; y: 375; onClicked: on = !on }
    Note { x: 8; y: 500; text: "On" }
    Note { x: 144; y: 500; text: "Pressed" }
    Note { x: 280; y: 500; text: "Off" }

    Head { x: 470; y: 340; text: "Switch" }
    ToggleSwitch { x: 470; y: 408; bodyWidth: 86; on: true; onClicked: on = !on }
    ToggleSwitch { x: 582; y: 408; bodyWidth: 86; onClicked: on = !on }
    Note { x: 433; y: 500; text: "On" }
    Note { x: 545; y: 500; text: "Off" }

    Head { x: 720; y: 340; text: "List" }
    ListField {
        id: list
        x: 720; y: 406
        texts: ["Quarter Note", "Triple Note", "Time Length"]
        onPicked: (to) => value = to
    }
    Note { x: 735; y: 500; text: "Opens a menu" }

    Head { x: 28; y: 554; text: "Button" }
    Row {
        x: 28; y: 596
        spacing: 14
        PushButton { width: 128; text: "Normal"; onClicked: Dialogs.prompt("Name of the bank", "Bank 1", () => {}) }
        PushButton { width: 128; text: "Pressed" }
        PushButton { width: 128; text: "On"; on: true; onClicked: on = !on }
        PushButton { width: 150; text: "Sounds now"; look: "live"; onClicked: Dialogs.sheet("2B Small Hours", ["Rename", "Share", "Delete"], () => {}, 2) }
        PushButton { width: 128; text: "Record"; look: "rec"; onClicked: Dialogs.progress("Uploading the preset") }
        PushButton { width: 128; text: "Do it"; look: "next"; onClicked: Dialogs.confirm("Delete 3 presets?", "They can't be brought back.", "Delete", () => {}, true) }
        PushButton { width: 128; text: "Disabled"; enabled: false }
    }
    Head { x: 28; y: 688; text: "Slider and meter" }
    LevelSlider { x: 28; y: 727; width: 420; value: 0.635; onMoved: (to) => value = to }
    OutputVolume {
        x: 490; y: 727; width: 421
        groundColor: Theme.stage; level: 0.87; value: 0.695
        onMoved: (to) => value = to
    }
    Fader { x: 1101; y: 560; value: 0.62; mark: 0.84; onMoved: (to) => value = to }
    LevelBars { x: 1168; y: 560; height: 214; leftLevel: 0.61; rightLevel: 0.54 }
    Note { x: 1136; y: 596; text: "0 dB" }
}
