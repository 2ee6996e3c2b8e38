import QtQuick
import Voxari

// The tuner of the stage, in the place of the buttons' lower row. It listens while it is visible.
Rectangle {
    id: root
    readonly property color tuned: Qt.tint(Theme.light, Qt.alpha(Theme.good, tuner.glow))

    radius: Theme.panelRadius
    color: Theme.floor

    TunerController { id: tuner; active: root.visible }
    TitleText {
        anchors { centerIn: parent; verticalCenterOffset: -0.2 * root.height }
        text: tuner.isNew ? "–" : tuner.note
        size: Math.round(0.5 * root.height)
        color: root.tuned
        opacity: tuner.hasPitch ? 1 : 0.38
    }
    Rectangle {
        id: scale
        x: 0.08 * root.width
        y: 0.68 * root.height
        width: root.width - 2 * x
        height: 6
        color: Theme.edge

        Rectangle { anchors.centerIn: parent; width: 6; height: 0.22 * root.height; color: Theme.soft }
        Rectangle {
            anchors { centerIn: parent; horizontalCenterOffset: scale.width * tuner.cents / 100 }
            width: Theme.size(28, 18)
            height: 0.18 * root.height
            radius: width / 2
            color: root.tuned
            opacity: tuner.strength
        }
    }
    BodyText {
        anchors { centerIn: parent; verticalCenterOffset: 0.39 * root.height }
        text: tuner.advice
        size: Theme.size(40, 24)
        color: tuner.isInTune ? Theme.good : Theme.soft
    }
}
