import QtQuick
import QtQuick.Templates as T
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

    // The lower edge of the dialog that holds the field; not a number outside of one.
    function endOfDialog() {
        let box = field
        while (box && box.parent !== T.Overlay.overlay) box = box.parent
        return box ? box.mapToItem(scene, 0, box.height - Theme.gap3).y : NaN
    }
    // With the rest of its dialog, or else the row of buttons below the field, where there is room.
    function makeRoom() {
        if (!shown || !field || !scene) return shift = 0
        const top = field.mapToItem(scene, 0, 0).y
        const room = scene.height - ground.height
        const end = endOfDialog()
        const hidden = (end - top <= room ? end : top + field.height + Theme.size(90, 68)) - room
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
