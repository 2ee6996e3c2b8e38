import QtQuick
import QtQuick.Templates as T
import Voxari

// The metronome in the top bar: the round button starts and stops it, all the rest opens its panel.
Rectangle {
    id: root
    property bool showsBeats: true
    readonly property bool isOpen: panel.item?.opened ?? false
    readonly property bool looperRuns: !Looper.isIdle    // a foot switch may start it under the open panel
    onLooperRunsChanged: if (looperRuns) panel.item?.close()

    width: showsBeats ? Theme.size(238, 148) : 128
    height: Theme.size(52, 44)
    radius: Theme.chipRadius + 2
    color: isOpen || open.pressed ? Theme.edge : Theme.riser
    border { width: isOpen ? 3 : 0; color: Theme.light }

    TitleText {
        x: Theme.size(61, 43)
        anchors.verticalCenter: parent.verticalCenter
        text: Metronome.tempo.toFixed(0)
        size: Theme.largeTitle
    }
    BeatLights {
        visible: root.showsBeats
        x: Theme.size(116, 82)
        width: Theme.size(96, 62)
        height: parent.height
        size: Theme.size(20, 14)
        offColor: root.isOpen ? Theme.rule : Theme.edge
    }
    T.AbstractButton {
        id: open
        anchors.fill: parent
        focusPolicy: Qt.StrongFocus
        text: "Metronome"
        onClicked: if (Metronome.checkFree()) panel.active = true
        background: FocusFrame { active: open.visualFocus; around: root.radius; outside: 4 }
    }
    T.AbstractButton {
        id: play
        width: Theme.size(56, 44)
        height: parent.height
        focusPolicy: Qt.StrongFocus
        text: Metronome.on ? "Stop the metronome" : "Start the metronome"
        onClicked: if (Metronome.checkFree()) Metronome.toggle()
        Rectangle {
            x: Theme.size(10, 6)
            anchors.verticalCenter: parent.verticalCenter
            width: Theme.size(40, 32)
            height: width
            radius: width / 2
            color: Metronome.on ? Theme.light : play.pressed ? Theme.edge : "transparent"
            border { width: Metronome.on ? 0 : 2; color: Theme.soft }

            Icon {
                anchors.centerIn: parent
                width: parent.width * 0.55
                height: width
                name: Metronome.on ? "pause" : "play"
                color: Metronome.on ? Theme.ink : Theme.soft
            }
            FocusFrame { active: play.visualFocus; around: play.width / 2; outside: 4 }
        }
    }
    Item {
        id: middle    // of what belongs together to the eye
        width: Theme.size(198, root.width)
        height: parent.height
    }
    Loader {
        id: panel
        active: false
        sourceComponent: MetronomePanel {
            objectName: "metronomePanel"
            anchorItem: middle
            onClosed: panel.active = false
            Component.onCompleted: open()
        }
    }
}
