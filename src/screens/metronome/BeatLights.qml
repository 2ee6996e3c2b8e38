import QtQuick
import Voxari

// A light for each of the first four beats of a bar. A tap goes on from there.
//   size       of a light
//   offColor   of those that aren't lit
//   live       takes touches
Item {
    id: root
    property real size: 20
    property color offColor: Theme.edge
    property bool live: false
    readonly property int count: Math.min(4, Metronome.beats)
    readonly property real gap: (width - count * size) / (count + 1)

    Repeater {
        model: 4
        Pick {
            required property int index
            readonly property bool isThere: index < root.count

            x: isThere ? root.size * index + root.gap * (index + 1) : root.width
            opacity: isThere ? 1 : 0
            anchors.verticalCenter: parent.verticalCenter
            width: root.size
            height: root.size
            color: Metronome.on && index === Metronome.beat ? Theme.light : root.offColor

            Behavior on x { NumberAnimation { duration: 300; easing.type: Easing.InOutQuad } }
            Behavior on opacity { NumberAnimation { duration: 300; easing.type: Easing.InOutQuad } }

            FingerArea {
                enabled: root.live && parent.isThere
                anchors.centerIn: parent
                width: root.size + root.gap
                height: Theme.touch
                onPressedChanged: if (pressed) Metronome.beat = parent.index
            }
        }
    }
}
