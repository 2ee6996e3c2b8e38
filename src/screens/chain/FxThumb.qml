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
    required property real slotX
    required property real wide
    required property ChainStrip strip
    property bool chosen: false
    property bool showsPick: true
    readonly property alias held: area.held
    readonly property point finger: area.place      // in the row
    signal tapped()
    signal chosenAgain()
    signal changeWanted()

    readonly property real upper: Theme.size(12, 10)      // lifted off the string
    readonly property real lower: Theme.size(62, 44)      // on it
    readonly property real way: lower - upper

    width: wide
    height: Theme.size(122, 86)
    x: slotX
    y: on ? lower : upper
    z: held ? 2 : chosen ? 1 : 0

    function follow() { area.follow() }

    Behavior on x {
        enabled: !area.sideways
        NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad }
    }
    Behavior on y {
        enabled: !area.upright
        NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad }
    }

    FaceTile {
        anchors.fill: parent
        key: root.key
        name: root.name
        category: root.category
        figure: root.figure
        picture: root.picture
        on: root.on
        chosen: root.chosen
        pressed: area.pressed
    }
    Pick {
        visible: root.showsPick && root.on && !root.held
        width: Theme.size(13, 11); height: width
        x: -Theme.size(13, 8) - width / 2
        y: Math.round(0.72 * root.height) - height / 2
        direction: 90
        color: Theme.light
    }
    FingerArea {
        id: area
        property bool sideways: false
        property bool upright: false
        property bool began: false
        property point scene      // of the finger, in the window
        property point place      // and in the row, which may scroll below it
        readonly property bool held: sideways || upright
        property point start      // where the finger and the tile were in the row
        property point origin

        property bool byKeys: false
        activeFocusOnTab: true
        onActiveFocusChanged: byKeys = activeFocus && !pressed
        Keys.onUpPressed: root.strip.switchOn(root.index, false)
        Keys.onDownPressed: root.strip.switchOn(root.index, true)
        Keys.onSpacePressed: root.chosen ? root.chosenAgain() : root.tapped()
        Keys.onReturnPressed: root.chosen ? root.chosenAgain() : root.tapped()

        Accessible.role: Accessible.Button
        Accessible.name: root.name
        anchors.fill: parent
        anchors.margins: -4

        // The first few pixels decide what a drag means, so that moving never switches.
        function follow() {
            const at = place = root.parent.mapFromItem(null, scene.x, scene.y)
            const dx = at.x - start.x, dy = at.y - start.y
            if (!held && Math.max(Math.abs(dx), Math.abs(dy)) > 10) {
                sideways = Math.abs(dx) >= Math.abs(dy)
                upright = !sideways
            }
            if (sideways) {
                root.x = origin.x + dx
                root.strip.drag(root.index, root.x)
            } else if (upright) {
                root.y = Math.max(root.upper, Math.min(root.lower, origin.y + dy))
                root.strip.lift(root.index, (root.lower - root.y) / root.way)
            }
        }
        onPressedChanged: {
            if (pressed) {
                start = mapToItem(root.parent, finger.x, finger.y)
                origin = Qt.point(root.x, root.y)
                began = true
                return
            }
            sideways = upright = began = false
            root.x = Qt.binding(() => root.slotX)
            root.y = Qt.binding(() => root.on ? root.lower : root.upper)
        }
        onFingerChanged: {
            if (!began) return
            scene = mapToItem(null, finger.x, finger.y)
            follow()
        }
        onTapped: root.chosen ? menu.start() : root.tapped()
        onDoubleTapped: {
            menu.stop()
            root.strip.select(root.index)
            root.changeWanted()
        }
    }
    Loader {
        active: area.byKeys
        anchors.fill: parent
        sourceComponent: FocusFrame { around: Theme.tileRadius }
    }
    // A second tap may follow, which means something else.
    Timer {
        id: menu
        interval: Application.styleHints.mouseDoubleClickInterval
        onTriggered: root.chosenAgain()
    }
}
