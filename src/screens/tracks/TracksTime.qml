import QtQuick
import Voxari

// The transport's position. Each figure has a box of its own, so that none moves when it changes.
Item {
    id: root
    readonly property string text: Tracks.timeText
    readonly property int size: Math.round(Math.min(0.64 * height, 0.24 * width))

    Accessible.name: text

    Row {
        anchors.centerIn: parent

        Repeater {
            model: root.text.length

            TitleText {
                required property int index
                width: Math.round(root.size * (text === ":" || text === "." ? 0.26 : 0.6))
                text: root.text.charAt(index)
                size: root.size
                color: Tracks.isCounting ? Theme.faint : Theme.light
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
}
