import QtQuick
import Voxari

// All of the metronome. The sound goes on behind it.
Popover {
    id: root
    readonly property real gap: Theme.size(24, 16)
    readonly property real high: Theme.size(112, 92)

    title: "Metronome"
    fromBar: true
    padding: gap
    topPadding: full ? headHeight + 8 : gap
    x: full ? 0 : parent.width - width - 34
    y: full ? 0 : Theme.barHeight + 18

    contentItem: Item {
        implicitWidth: 632
        implicitHeight: 422

        PushButton {
            id: power
            width: root.high
            height: root.high
            radius: Theme.size(28, 20)
            raised: true
            look: Metronome.on ? "live" : "plain"
            icon.name: Metronome.on ? "pause" : "play"
            iconSize: Theme.size(48, 36)
            onClicked: Metronome.on ? Metronome.stop() : Metronome.toggle()
        }
        TitleText {
            x: power.width + 16
            anchors.verticalCenter: power.verticalCenter
            width: Theme.size(200, 160)
            text: Metronome.tempo.toFixed(0)
            size: Theme.size(126, 104)
            color: Theme.light
        }
        BeatLights {
            id: lights
            x: Theme.size(336, 302)
            y: 0
            width: 188
            height: Theme.size(56, 48)
            size: 32
            live: true
        }
        BodyText {
            x: Theme.size(345, 311)
            y: Theme.size(63, 50)
            text: "beats per minute"
            size: Theme.size(17, 14)
            color: Theme.soft
        }
        PushButton {
            anchors.right: parent.right
            width: root.high
            height: root.high
            radius: Theme.size(28, 20)
            raised: true
            text: "Tap"
            textSize: Theme.size(26, 20)
            inTime: true
            onPressed: Metronome.tap()
        }
        TempoWheel {
            id: wheel
            y: root.high + root.gap
            width: parent.width
            height: Theme.size(96, 84)
        }
        BodyText {
            y: wheel.y + wheel.height + Theme.size(18, 10)
            text: "Beats in a bar"
            size: Theme.size(17, 14)
            color: Theme.soft
        }
        ChoiceRow {
            id: beats
            y: wheel.y + wheel.height + Theme.size(50, 34)
            height: Theme.size(64, 58)
            raised: true
            texts: ["1", "2", "3", "4"]
            textSize: Theme.size(26, 20)
            buttonWidth: Theme.size(72, 84)
            currentIndex: Metronome.beats - 1
            onPicked: (index) => Metronome.beats = index + 1
        }
        BodyText {
            anchors.verticalCenter: sounds.verticalCenter
            text: "Sound"
            size: Theme.size(17, 14)
            color: Theme.soft
        }
        ChoiceRow {
            id: sounds
            x: Theme.size(76, 70)
            y: beats.y + beats.height + Theme.size(16, 12)
            height: Theme.size(60, 58)
            raised: true
            texts: ["Wood", "Drums"]
            textSize: Theme.labelText
            buttonWidth: Theme.size(116, 140)
            currentIndex: Metronome.sound
            onPicked: (index) => Metronome.sound = index
        }
        Knob {
            x: parent.width - width - Theme.size(56, 120)
            y: wheel.y + wheel.height + Theme.size(26, 28)
            diameter: Theme.size(124, 78)
            label: "Volume"
            touchedLabel: "Click volume"
            valueText: Metronome.volumeText
            value: Metronome.volumeDb
            from: -12
            to: 12
            centred: true
            defaultValue: 0
            onMoved: (value) => Metronome.volumeDb = value
        }
    }
}
