import QtQuick
import Voxari

// 50 cents to both sides, and the pick that points at the one.
//   cents, glow, strength   as the tuner has them
//   zoom   1: as large as designed
Item {
    id: root
    property real cents: 0
    property real glow: 0
    property real strength: 1
    property real zoom: 1
    readonly property real perCent: (width - sized(168, 100)) / 100
    readonly property color tuned: Qt.tint(Theme.light, Qt.alpha(Theme.good, glow))

    function sized(tablet, compact) { return Math.round(zoom * Theme.size(tablet, compact)) }

    Repeater {
        model: 21
        Rectangle {
            required property int index
            readonly property int cents: 5 * index - 50
            readonly property bool isTen: cents % 10 === 0

            x: Math.round(root.width / 2 + cents * root.perCent - width / 2)
            y: root.sized(92, 66) - height
            width: isTen ? root.sized(5, 4) : root.sized(3, 2)
            height: cents === 0 ? root.sized(44, 32) : isTen ? root.sized(26, 18) : root.sized(14, 10)
            radius: width / 2
            color: cents === 0 ? Qt.tint(Theme.text, Qt.alpha(Theme.good, root.glow)) : isTen ? Theme.soft : Theme.faint
        }
    }
    Repeater {
        model: ["−50", "−25", "0", "+25", "+50"]
        BodyText {
            required property int index
            required property string modelData

            x: root.width / 2 + (25 * index - 50) * root.perCent - width / 2
            y: root.sized(101, 70)
            text: modelData
            size: Math.max(1, root.zoom) * Theme.labelText
            color: Theme.soft
        }
    }
    Pick {
        width: root.sized(74, 50)
        height: width
        x: root.width / 2 + Math.max(-50, Math.min(50, root.cents)) * root.perCent - width / 2
        y: 0
        color: root.tuned
        opacity: root.strength

        Behavior on x { NumberAnimation { duration: 50 } }
    }
}
