import QtQuick
import QtQuick.Templates as T
import QtQuick.VirtualKeyboard
import QtQuick.VirtualKeyboard.Settings
import Voxari

// The keyboard on the screen, above dialogs too. Everything else moves up as far as it takes to
// keep the text field in sight, and a stroke up or down brings the rest of a long form.
//   touch   tells when it is wanted
Item {
    id: root
    required property TouchKeyboard touch
    readonly property Item scene: Window.contentItem
    readonly property Item field: Window.activeFocusItem
    readonly property bool shown: touch.wanted && keys.active
    // A button takes the focus from the field when a mouse presses it, and mustn't move away then.
    readonly property bool away: !shown && !touch.down
    property real shift: 0

    // The lower edge of the dialog that holds the field; not a number outside of one.
    function endOfDialog() {
        let box = field
        while (box && box.parent !== T.Overlay.overlay) box = box.parent
        return box ? box.mapToItem(scene, 0, box.height - Theme.gap3).y : NaN
    }
    readonly property real room: (scene?.height ?? 0) - ground.height
    // With the rest of its dialog, or else the row of buttons below the field, where there is room.
    function makeRoom() {
        if (away) shift = 0
        if (!shown || !field || !scene) return
        const top = field.mapToItem(scene, 0, 0).y
        const end = endOfDialog()
        const hidden = (end - top <= room ? end : top + field.height + Theme.size(90, 68)) - room
        shift = Math.round(Math.max(0, Math.min(hidden, top - Theme.gap2, ground.height)))
    }
    onShownChanged: {
        languages.model = []
        Qt.callLater(makeRoom)
    }
    onAwayChanged: Qt.callLater(makeRoom)
    onFieldChanged: Qt.callLater(makeRoom)

    Binding { target: root.scene; property: "y"; value: -root.shift }
    AppSetting { id: language; key: "GUI.keyboardLanguage"; initial: Qt.locale().name }
    Binding { target: VirtualKeyboardSettings; property: "locale"; value: language.value }
    Item {      // stands still while all the rest moves
        visible: root.shown     // or it would be what a finger or a wheel meets anywhere
        parent: root.scene
        y: root.shift
        z: 2000000      // above the overlay of the dialogs, which lets no touch pass
        width: root.scene?.width ?? 0
        height: root.scene?.height ?? 0

        Item {      // ends where the keys begin: the handler would take a finger that slips from them
            width: parent.width
            height: root.room

            DragHandler {
                property real from: 0
                target: null
                acceptedDevices: PointerDevice.TouchScreen      // it would keep a mouse's clicks from what lies below
                xAxis.enabled: false
                onActiveChanged: from = root.shift
                onActiveTranslationChanged: {
                    if (!active) return
                    const end = root.endOfDialog() || root.scene.height
                    root.shift = Math.round(Math.max(0, Math.min(end - root.room, from - activeTranslation.y)))
                }
            }
        }
        Rectangle {
            id: ground
            y: parent.height - height
            width: parent.width
            height: keys.height
            color: "black"
            onHeightChanged: Qt.callLater(root.makeRoom)

            MouseArea { anchors.fill: parent }      // a touch beside the keys reaches nothing below
        }
        // Dialogs let touches pass in its area, also while it can't be seen.
        InputPanel {
            id: keys
            x: (parent.width - width) / 2
            y: root.shown ? ground.y : 2 * parent.height
            width: Math.min(parent.width, 1.35 * parent.height)      // some two fifths of the height
            externalLanguageSwitchEnabled: true     // the rows of its own list are too low for a finger
            onExternalLanguageSwitch: (names, index) => {
                languages.model = names
                languages.positionViewAtIndex(index, GridView.Center)
            }
        }
        Rectangle {
            visible: languages.count > 0
            anchors.fill: keys
            color: "black"

            MouseArea { anchors.fill: parent }
            GridView {
                id: languages
                anchors.fill: parent
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                cellWidth: width / 4
                cellHeight: Theme.touch + Theme.cardGap
                model: []
                delegate: PushButton {
                    required property string modelData
                    width: languages.cellWidth - Theme.cardGap
                    height: Theme.touch
                    focusPolicy: Qt.NoFocus     // the text field keeps it
                    text: Qt.locale(modelData).nativeLanguageName
                    on: modelData === InputContext.locale
                    onClicked: {
                        language.value = modelData
                        languages.model = []
                    }
                }
            }
        }
    }
}
