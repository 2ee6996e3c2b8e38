import QtQuick
import QtQuick.VirtualKeyboard
import Voxari

// The keyboard on the screen, above dialogs too. Everything else moves up as far as it takes to
// keep the text field in sight.
//   touch   tells when it is wanted
Item {
    id: root
    required property TouchKeyboard touch
    readonly property Item scene: Window.contentItem
    readonly property Item field: Window.activeFocusItem
    readonly property bool shown: touch.wanted && keys.active
    property real shift: 0

    // With the row of buttons below the field, where there is room for both.
    function makeRoom() {
        if (!shown || !field || !scene) return shift = 0
        const top = field.mapToItem(scene, 0, 0).y
        const hidden = top + field.height + Theme.size(90, 68) - (scene.height - ground.height)
        shift = Math.round(Math.max(0, Math.min(hidden, top - Theme.gap2, ground.height)))
    }
    onShownChanged: Qt.callLater(makeRoom)
    onFieldChanged: Qt.callLater(makeRoom)

    Binding { target: root.scene; property: "y"; value: -root.shift }
    Rectangle {
        id: ground
        parent: root.scene
        visible: root.shown
        y: (root.scene?.height ?? 0) - height + root.shift
        z: 2000000      // above the overlay of the dialogs, which lets no touch pass
        width: root.scene?.width ?? 0
        height: keys.height
        color: "black"
        onHeightChanged: Qt.callLater(root.makeRoom)

        MouseArea { anchors.fill: parent }      // a touch beside the keys reaches nothing below
    }
    InputPanel {
        id: keys
        parent: root.scene
        visible: root.shown
        x: (ground.width - width) / 2
        y: ground.y
        z: ground.z + 1
        width: Math.min(ground.width, 1.5 * (root.scene?.height ?? 0))      // about half the height
    }
}
