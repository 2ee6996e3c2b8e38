import QtQuick
import QtQuick.Templates as T
import Voxari

// The value above the finger while a control is held. Lies over everything else.
//   control   the item that is held
//   finger    where, in that item
//   text      the value
Item {
    id: root
    required property Item control
    required property point finger
    required property string text

    readonly property point tip: {
        const at = control.mapToItem(parent, control.width / 2, Math.min(-7, finger.y - 56))
        return Qt.point(at.x, Math.max(at.y, bubble.height + 13))
    }

    parent: T.Overlay.overlay
    z: 1000

    Pick {
        width: 20; height: 20
        x: root.tip.x - width / 2
        y: root.tip.y - height
    }
    Rectangle {
        id: bubble
        width: Math.max(Theme.size(104, 84), value.implicitWidth + 32)
        height: Theme.size(56, 46)
        x: Math.max(4, Math.min(root.tip.x - width / 2, (root.parent ? root.parent.width : width) - width - 4))
        y: root.tip.y - 9 - height
        radius: 14
        color: Theme.light

        BodyText {
            id: value
            anchors.centerIn: parent
            text: root.text
            color: Theme.ink
            size: Theme.size(34, 26)
            weight: Font.Bold
        }
    }
}
