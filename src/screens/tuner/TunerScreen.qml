import QtQuick
import Voxari

// Tunes a guitar that is silent meanwhile.
Item {
    id: root
    readonly property color tuned: Qt.tint(Theme.light, Qt.alpha(Theme.good, tuner.glow))
    readonly property int wholeCents: Math.round(tuner.cents)
    readonly property string advice: {
        if (tuner.isNew) return "Play a string"
        if (tuner.glow > 0.5) return "In tune"
        const cents = Math.abs(wholeCents)
        return (tuner.cents > 0 ? "+" : "−") + cents + (cents === 1 ? " cent, " : " cents, ")
            + (tuner.cents > 0 ? "tune down" : "tune up")
    }

    TunerController {
        id: tuner
        active: root.visible
    }
    NoteBar {
        visible: !tuner.isNew
        y: Theme.size(38, 9)
        width: parent.width
        height: Theme.size(60, 44)
        position: tuner.position
        glow: tuner.glow
    }
    TunerString {
        y: circle.y
        width: parent.width
        height: circle.height
        cents: tuner.isNew ? 0 : tuner.cents
        glow: tuner.glow
    }
    Rectangle {
        id: circle
        anchors.horizontalCenter: parent.horizontalCenter
        y: Theme.size(165, 58)
        width: Theme.size(330, 196)
        height: width
        radius: width / 2
        color: Theme.stage
        border { width: Theme.size(6, 4); color: Qt.tint(Theme.rule, Qt.alpha(Theme.good, tuner.glow)) }

        BodyText {
            id: letter
            visible: !tuner.isNew
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.horizontalCenterOffset: -2
            anchors.verticalCenter: parent.verticalCenter
            anchors.verticalCenterOffset: -0.064 * size
            text: tuner.note
            size: Theme.size(228, 136)
            weight: Font.ExtraBold
            color: root.tuned
        }
        BodyText {
            visible: !tuner.isNew
            anchors { left: letter.right; leftMargin: Theme.size(3, 2); baseline: letter.baseline }
            text: tuner.octave
            size: Theme.size(52, 32)
            weight: Font.Bold
            color: Theme.soft
        }
    }
    TunerScale {
        y: Theme.size(508, 262)
        width: parent.width
        height: Theme.size(130, 92)
        cents: tuner.cents
        glow: tuner.glow
        strength: tuner.strength
    }
    BodyText {
        visible: !tuner.isNew
        x: Theme.size(32, 14)
        anchors.verticalCenter: settings.verticalCenter
        text: tuner.hz.toFixed(2) + " Hz"
        size: Theme.size(30, 20)
        weight: Font.Bold
    }
    BodyText {
        x: tuner.isNew ? Theme.size(32, 14) : Theme.size(230, 140)
        anchors.verticalCenter: settings.verticalCenter
        text: root.advice
        size: Theme.size(22, 16)
        weight: Font.Medium
        color: tuner.glow > 0.5 ? Theme.good : Theme.soft
    }
    PushButton {
        id: settings
        anchors { right: parent.right; bottom: parent.bottom; rightMargin: Theme.size(16, 10); bottomMargin: Theme.size(12, 8) }
        width: Math.max(Theme.size(300, 220), implicitWidth)
        height: Theme.size(60, 48)
        text: TunerSettings.summary
        textSize: Theme.size(18, 14)
        icon.name: "settings"
        onClicked: panel.active = true
    }
    Loader {
        id: panel
        active: false
        sourceComponent: TunerPanel {
            listener: tuner
            anchorItem: settings
            onClosed: panel.active = false
            Component.onCompleted: open()
        }
    }
}
