import QtQuick
import QtQuick.Templates as T
import Voxari

// A button, also one that stays on.
//   text, icon.name   either or both ("trash", "play": the names of Icon)
//   look              "plain"
//                     "on"     chosen or switched on: glow with a light rim
//                     "live"   sounds now: full light
//                     "rec"    records: red
//                     "next"   the one thing to do next: light rim, no fill
//                     "quiet"  a thin rim, no fill
//                     "danger" deletes: red lettering
//   on                sets the look "on"
//   raised            lies on a popover, one step lighter
//   stacked           icon above the text
//   clicked()         a tap: it is let go where it was pressed
//   pressed()         at once, for what must be in time with the music
//   inTime            goes with it: a finger may come as soon as the screen does
//   heldLong()        after 1.5 s. What acts when it is pressed has acted by then, so it takes this
//                     in place of pressAndHold(), which a nervous finger reaches
//   textSize, iconSize, radius, title (lettering for names in place of text)
T.Button {
    id: root
    property bool on: false
    property string look: on ? "on" : "plain"
    property bool raised: false
    property bool stacked: false
    property bool inTime: false
    property bool title: false
    property int textSize: Theme.size(17, 14)
    property real iconSize: Theme.size(28, 22)
    property real radius: Theme.buttonRadius

    signal heldLong()

    readonly property color surface: ({
        on: Theme.glow, live: Theme.light, rec: Theme.recFill, next: "transparent", quiet: "transparent"
    })[look] ?? (raised ? Theme.edge : Theme.riser)
    readonly property color lettering: ({
        on: Theme.light, live: Theme.ink, rec: "#FFFFFF", danger: Theme.rec
    })[look] ?? Theme.text

    function pressedColor(color) {
        if (color.a === 0) return Theme.riser
        return look === "live" ? "#FFF6E2" : look === "on" || look === "rec" ? Qt.lighter(color, 1.2) : "#4C4459"
    }

    implicitWidth: Math.max(Theme.size(60, 48), content.implicitWidth + 2 * Theme.gap5)
    implicitHeight: Theme.size(64, 48)
    opacity: enabled ? 1 : 0.38
    focusPolicy: Qt.StrongFocus
    Accessible.name: text || icon.name
    Accessible.description: ["on", "live", "rec"].includes(look) ? "On" : ""
    z: visualFocus ? 1 : 0    // the frame of the focus lies over the neighbours
    Keys.onPressed: (event) => {
        if (!InputUse.isHold(event.key, event.modifiers)) return
        event.accepted = true
        if (event.isAutoRepeat) return
        pressAndHold()
        heldLong()
    }
    Timer { interval: 1500; running: root.pressed; onTriggered: root.heldLong() }

    background: Rectangle {
        radius: root.radius
        color: root.pressed ? root.pressedColor(root.surface) : root.surface
        border {
            width: ({ on: 4, next: 3, quiet: 2 })[root.look] ?? 0
            color: root.look === "quiet" ? Theme.edge : Theme.light
        }
        FocusFrame { active: root.visualFocus; around: root.radius }
    }
    contentItem: Item {
        id: content
        implicitWidth: row.implicitWidth
        implicitHeight: row.implicitHeight

        Grid {
            id: row
            anchors.centerIn: parent
            columns: root.stacked || !root.icon.name || !root.text ? 1 : 2
            spacing: root.stacked ? 6 : Theme.gap3
            horizontalItemAlignment: Grid.AlignHCenter
            verticalItemAlignment: Grid.AlignVCenter

            Icon {
                visible: root.icon.name !== ""
                width: root.iconSize
                height: root.iconSize
                name: root.icon.name
                color: root.lettering
            }
            Text {
                readonly property real room: root.width - 2 * Theme.gap2 - (root.stacked || !root.icon.name ? 0 : root.iconSize + row.spacing)
                visible: text !== ""
                width: Math.min(implicitWidth, room)
                text: root.text
                textFormat: Text.PlainText
                color: root.lettering
                font.family: root.title ? Theme.titleFont : Theme.bodyFont
                font.weight: root.title ? Font.Bold : Font.DemiBold
                font.pixelSize: root.textSize
                topPadding: root.title ? Math.round(0.18 * root.textSize) : 0
                lineHeight: root.title ? 0.9 : 1
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
                maximumLineCount: 2
                elide: Text.ElideRight
            }
        }
    }
}
