import QtQuick
import Voxari

// An effect of the folded chain: tap it, drag it sideways to move it, up and down to switch it.
// Lies in FxChips and takes its data from a ChainStrip.
//   step      from one chip to the next
//   hasMenu   a tap on the chosen one opens its menu, and not the picker
Item {
    id: root
    required property int index
    required property string key
    required property string name
    required property string category
    required property bool hasWindow
    required property bool on
    required property ChainStrip strip
    required property real step
    readonly property alias touch: touch
    readonly property bool chosen: index === strip.current
    readonly property real slotX: Theme.margin + index * step
    property bool hasMenu: false
    property real heldX: 0
    property real lift: 0
    signal tapped()
    signal changeWanted()

    x: touch.sideways ? heldX : slotX
    y: (parent.height - height) / 2
    z: touch.held ? 2 : touch.activeFocus ? 1 : 0
    height: Theme.size(54, 44)

    Behavior on x {
        enabled: !touch.sideways
        NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad }
    }

    Face { id: face; visible: false; key: root.key; category: root.category }
    Rectangle {
        y: touch.upright ? -root.lift : 0
        width: parent.width
        height: parent.height
        radius: Theme.size(14, 11)
        color: !root.on ? Theme.stage : root.hasWindow ? "#322B38" : face.enamel.ground
        border {
            width: root.chosen ? 4 : root.on ? 0 : 2
            color: root.chosen ? Theme.light : root.hasWindow ? Theme.edge : face.enamel.ground
        }
        Behavior on color {
            enabled: root.visible
            ColorAnimation { duration: Theme.fadeTime }
        }

        NameText {
            anchors.centerIn: parent
            width: parent.width - Theme.size(14, 8)
            text: root.name
            largest: Theme.size(16, 12)
            color: root.on ? Theme.text : Theme.soft
            lineHeight: 0.85
            horizontalAlignment: Text.AlignHCenter
        }
    }
    ChainTouch {
        id: touch
        readonly property real switching: 16      // so far up is off, so far down is on

        strip: root.strip
        place: root.index
        around: Theme.size(14, 11)
        outside: 0
        Accessible.name: root.name
        onPressedChanged: if (pressed) root.heldX = root.x
        onMovedSideways: (x) => {
            root.heldX = x
            const away = (x - root.slotX) / root.step
            for (let steps = Math.round(Math.abs(away)); steps > 0; --steps) strip.step(place, Math.sign(away))
        }
        onMovedUpright: (y) => {
            const up = root.y - y
            root.lift = Math.max(-4, Math.min(4, up))
            if (Math.abs(up) > switching) strip.switchOn(place, up < 0)
        }
        onTapped: !root.chosen ? root.tapped() : root.hasMenu ? wantMenuSoon() : root.changeWanted()
        onEntered: !root.chosen ? root.tapped() : root.hasMenu ? menuWanted() : root.changeWanted()
        onDoubleTapped: root.changeWanted()
    }
}
