import QtQuick
import Voxari

// The letters along the side of a long list: a finger on them goes there.
//   titles
//   picked(entry)   also while the finger slides on
Item {
    id: root
    property var titles: []
    signal picked(int entry)

    visible: titles.length > 0
    width: Theme.touch

    Repeater {
        model: root.titles
        BodyText {
            required property int index
            required property string modelData
            y: index * height
            width: root.width
            height: root.height / root.titles.length
            text: modelData
            size: Math.max(12, Math.min(Theme.tinyText, height))
            color: Theme.soft
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
    MouseArea {
        property int entry: -1
        function follow(y) {
            const now = Math.max(0, Math.min(root.titles.length - 1, Math.floor(y / height * root.titles.length)))
            if (now === entry) return
            entry = now
            root.picked(now)
        }
        anchors.fill: parent
        preventStealing: true
        onPressed: (mouse) => follow(mouse.y)
        onPositionChanged: (mouse) => follow(mouse.y)
        onReleased: entry = -1
    }
}
