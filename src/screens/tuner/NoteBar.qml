import QtQuick
import Voxari

// A strip of the notes, which turns so that the one that sounds stands in the middle.
//   position   of the middle, in octaves from C
//   glow       1: in tune
//   zoom       1: as large as designed
Item {
    id: root
    property real position: 0
    property real glow: 0
    property real zoom: 1
    readonly property real spacing: zoom * Theme.size(128, 84)
    readonly property var names: ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"]

    clip: true

    Repeater {
        model: 12
        TitleText {
            required property int index
            // From the middle, in notes: -6 to 6.
            readonly property real distance: {
                const way = index / 12 - root.position
                return 12 * (way - Math.round(way))
            }
            readonly property int steps: Math.round(Math.abs(distance))

            visible: steps <= 4
            x: root.width / 2 + distance * root.spacing - width / 2
            y: (root.height - height - topPadding) / 2
            text: root.names[index]
            size: root.zoom * (Theme.size([47, 40, 34, 30, 30], [32, 28, 25, 22, 22])[steps] ?? 20)
            color: steps ? Theme.soft : Qt.tint(Theme.light, Qt.alpha(Theme.good, root.glow))
            opacity: 1 - 0.17 * steps
        }
    }
}
