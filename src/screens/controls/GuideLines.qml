import QtQuick
import QtQuick.Templates as T
import Voxari

// Thin lines over everything else, from the knob to the finger and along its scale.
//   control   the item they belong to
//   lines     each {x1, y1, x2, y2} in that item
Item {
    id: root
    required property Item control
    required property var lines

    parent: T.Overlay.overlay
    readonly property point origin: control.mapToItem(parent, 0, 0)

    Repeater {
        model: root.lines
        Rectangle {
            required property var modelData
            readonly property real dx: modelData[2] - modelData[0]
            readonly property real dy: modelData[3] - modelData[1]

            x: root.origin.x + modelData[0]
            y: root.origin.y + modelData[1] - height / 2
            width: Math.hypot(dx, dy)
            height: 3
            color: Theme.light
            transformOrigin: Item.Left
            rotation: Math.atan2(dy, dx) * 180 / Math.PI
        }
    }
}
