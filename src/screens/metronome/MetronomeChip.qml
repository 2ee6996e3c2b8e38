import QtQuick
import Voxari

// The metronome in the top bar.
Rectangle {
    id: root
    property bool showsBeats: true

    width: showsBeats ? Theme.size(238, 148) : 128
    height: Theme.size(52, 44)
    radius: Theme.chipRadius + 2
    color: Theme.riser

    Rectangle {
        id: play
        x: Theme.size(10, 6)
        anchors.verticalCenter: parent.verticalCenter
        width: Theme.size(40, 32)
        height: width
        radius: width / 2
        color: "transparent"
        border { width: 2; color: Theme.soft }

        Icon {
            anchors.centerIn: parent
            width: parent.width * 0.55
            height: width
            name: "play"
            color: Theme.soft
        }
    }
    TitleText {
        x: Theme.size(61, 43)
        anchors.verticalCenter: parent.verticalCenter
        text: "120"
        size: Theme.largeTitle
    }
    Row {
        visible: root.showsBeats
        x: Theme.size(118, 84)
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.size(3, 1)

        Repeater {
            model: 4
            Pick {
                width: Theme.size(20, 14)
                height: width
                color: Theme.edge
            }
        }
    }
}
