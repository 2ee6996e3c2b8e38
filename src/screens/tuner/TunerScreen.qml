import QtQuick
import Voxari

// Tunes a guitar that is silent meanwhile.
Item {
    id: root
    readonly property color tuned: Qt.tint(Theme.light, Qt.alpha(Theme.good, tuner.glow))
    readonly property real pale: tuner.hasPitch ? 1 : 0.38
    // All above the last line grows and shrinks with the window, and stays in the middle.
    readonly property real room: height - Theme.size(72, 56)
    readonly property real designed: Theme.size(664, 372)
    readonly property real zoom: Math.max(0.1, Math.min(room / designed, width / Theme.size(900, 600), 1.8))
    readonly property real above: Math.round((room - zoom * designed) / 2)

    function sized(tablet, compact) { return Math.round(zoom * Theme.size(tablet, compact)) }

    TunerController {
        id: tuner
        active: root.visible
    }
    NoteBar {
        visible: !tuner.isNew
        y: root.above + root.sized(38, 9)
        width: parent.width
        height: root.sized(60, 44)
        opacity: root.pale
        zoom: root.zoom
        position: tuner.position
        glow: tuner.glow
    }
    TunerString {
        y: circle.y
        width: parent.width
        height: circle.height
        cents: tuner.hasPitch ? tuner.cents : 0
        glow: tuner.glow
    }
    Rectangle {
        id: circle
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.above + root.sized(165, 58)
        width: root.sized(330, 196)
        height: width
        radius: width / 2
        color: Theme.stage
        border { width: root.sized(6, 4); color: Qt.tint(Theme.rule, Qt.alpha(Theme.good, tuner.glow)) }

        BodyText {
            id: letter
            visible: !tuner.isNew
            anchors.horizontalCenter: parent.horizontalCenter
            anchors.horizontalCenterOffset: sharp.visible ? -0.07 * size : -2
            anchors.verticalCenter: parent.verticalCenter
            anchors.verticalCenterOffset: -0.064 * size
            opacity: root.pale
            text: tuner.note[0]
            size: root.sized(228, 136)
            weight: Font.ExtraBold
            color: root.tuned
        }
        BodyText {
            id: sharp
            visible: !tuner.isNew && tuner.note.length > 1
            anchors { left: letter.right; baseline: letter.baseline; baselineOffset: -0.47 * letter.size }
            opacity: root.pale
            text: "#"
            size: root.sized(76, 45)
            weight: Font.Bold
            color: root.tuned
        }
        BodyText {
            visible: !tuner.isNew
            anchors { left: letter.right; leftMargin: root.sized(3, 2); baseline: letter.baseline }
            opacity: root.pale
            text: tuner.octave
            size: root.sized(52, 32)
            weight: Font.Bold
            color: Theme.soft
        }
    }
    TunerScale {
        y: root.above + root.sized(508, 262)
        width: parent.width
        height: root.sized(130, 92)
        zoom: root.zoom
        cents: tuner.cents
        glow: tuner.glow
        strength: tuner.strength
    }
    BodyText {
        visible: !tuner.isNew
        x: Theme.size(32, 14)
        anchors.verticalCenter: settings.verticalCenter
        opacity: root.pale
        text: tuner.hz.toFixed(2) + " Hz"
        size: Theme.size(30, 20)
        weight: Font.Bold
    }
    BodyText {
        x: tuner.isNew ? Theme.size(32, 14) : Theme.size(230, 140)
        anchors.verticalCenter: settings.verticalCenter
        text: tuner.advice
        size: Theme.size(22, 16)
        weight: Font.Medium
        color: tuner.isInTune ? Theme.good : Theme.soft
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
