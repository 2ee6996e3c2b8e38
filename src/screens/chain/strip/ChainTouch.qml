import QtQuick
import Voxari

// What a finger or the keyboard does to an effect of the chain, be it a tile or a chip. Lies in it.
//   strip, place    the ChainStrip, and the effect's place there
//   around, outside   radius and distance of the focus frame
//   movedSideways(x), movedUpright(y)   where the finger would have the tile
//   entered()       Space or Return
//   menuWanted()    the menu key or Shift+Return, or after wantMenuSoon()
//   focusWanted(place)   an arrow leads to a neighbour
FingerArea {
    id: root
    required property ChainStrip strip
    required property int place
    property real around: Theme.tileRadius
    property real outside: 6
    property bool sideways: false
    property bool upright: false
    readonly property bool held: sideways || upright
    property point inRow      // the finger, in the row that may scroll below it
    signal movedSideways(real x)
    signal movedUpright(real y)
    signal entered()
    signal menuWanted()
    signal focusWanted(int place)

    property bool began: false
    property point inWindow
    property point start      // where the finger and the tile were in the row
    property point origin

    // The first few pixels decide what a drag means, so that moving never switches.
    function follow() {
        inRow = parent.parent.mapFromItem(null, inWindow.x, inWindow.y)
        const dx = inRow.x - start.x, dy = inRow.y - start.y
        if (!held && Math.max(Math.abs(dx), Math.abs(dy)) > 12) {
            sideways = Math.abs(dx) >= Math.abs(dy)
            upright = !sideways
        }
        if (sideways) movedSideways(origin.x + dx)
        else if (upright) movedUpright(origin.y + dy)
    }

    // A second tap may follow, which means something else.
    function wantMenuSoon() { secondTap.start() }

    anchors { fill: parent; margins: -4 }
    restsFirst: true
    activeFocusOnTab: true
    Accessible.role: Accessible.Button

    onPressedChanged: {
        began = pressed
        if (pressed) {
            start = mapToItem(parent.parent, finger.x, finger.y)
            origin = Qt.point(parent.x, parent.y)
        } else {
            sideways = upright = false
        }
    }
    onDoubleTapped: secondTap.stop()
    onFingerChanged: {
        if (!began) return
        inWindow = mapToItem(null, finger.x, finger.y)
        follow()
    }
    Keys.onPressed: (event) => {
        const way = event.key === Qt.Key_Left ? -1 : event.key === Qt.Key_Right ? 1 : 0
        if (InputUse.isHold(event.key, event.modifiers)) menuWanted()
        else if ([Qt.Key_Space, Qt.Key_Return, Qt.Key_Enter].includes(event.key)) entered()
        else if (event.key === Qt.Key_Up || event.key === Qt.Key_Down) strip.switchOn(place, event.key === Qt.Key_Down)
        else if (way === 0) return
        else if (event.modifiers & Qt.ShiftModifier) strip.step(place, way)
        else focusWanted(place + way)
        event.accepted = true
    }

    Connections {    // the finger meant the effect that was here
        target: SoundFlow
        function onPresetLoaded() {
            secondTap.stop()
            root.letGo()
        }
    }
    Timer {
        id: secondTap
        interval: Application.styleHints.mouseDoubleClickInterval
        onTriggered: root.menuWanted()
    }
    FocusFrame { active: root.activeFocus && InputUse.byKeys; around: root.around; outside: root.outside }
}
