import QtQuick
import Voxari

// An effect of the chain as a tile: tap it, drag it sideways to move it, up and down to switch it.
// Lies in a FxStrip and takes its data from a ChainStrip.
Item {
    id: root
    required property int index
    required property string key
    required property string name
    required property string category
    required property string figure
    required property string picture
    required property bool on
    required property string note
    required property real slotX
    required property real wide
    required property ChainStrip strip
    property bool chosen: false
    property bool showsPick: true
    readonly property alias touch: touch
    signal tapped()
    signal chosenAgain()
    signal changeWanted()

    readonly property real upper: Theme.size(12, 10)      // lifted off the string
    readonly property real lower: Math.round(Theme.size(62, 44) * Theme.growth)      // on it
    property point heldAt

    width: wide
    height: Math.round(Theme.size(122, 86) * Theme.growth)
    x: touch.sideways ? heldAt.x : slotX
    y: touch.upright ? heldAt.y : on ? lower : upper
    z: touch.held ? 2 : chosen || touch.activeFocus ? 1 : 0

    Behavior on x {
        enabled: !touch.sideways
        NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad }
    }
    Behavior on y {
        enabled: !touch.upright
        NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad }
    }

    FaceTile {
        anchors.fill: parent
        key: root.key
        name: root.name
        kind: root.note
        category: root.category
        figure: root.figure
        picture: root.picture
        on: root.on
        chosen: root.chosen
        pressed: touch.pressed
        growth: Theme.growth
        fadeTime: Theme.fadeTime
    }
    Pick {
        visible: root.showsPick && root.on && !touch.held
        width: Theme.size(13, 11); height: width
        x: -Theme.size(13, 8) - width / 2
        y: Math.round(0.72 * root.height) - height / 2
        direction: 90
        color: Theme.light
    }
    ChainTouch {
        id: touch
        strip: root.strip
        place: root.index
        Accessible.name: root.name
        onPressedChanged: if (pressed) root.heldAt = Qt.point(root.x, root.y)
        onMovedSideways: (x) => {
            root.heldAt.x = x
            strip.drag(place, x)
        }
        onMovedUpright: (y) => {
            root.heldAt.y = Math.max(root.upper, Math.min(root.lower, y))
            strip.lift(place, (root.lower - root.heldAt.y) / (root.lower - root.upper))
        }
        onEntered: root.chosen ? root.chosenAgain() : root.tapped()
        onMenuWanted: root.chosenAgain()
        onTapped: root.chosen ? wantMenuSoon() : root.tapped()
        onDoubleTapped: {
            strip.select(place)
            root.changeWanted()
        }
    }
}
