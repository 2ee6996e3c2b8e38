import QtQuick
import Voxari

// The chain, the panel of the effect that was chosen in it, and the presets.
Item {
    id: root
    property bool picking: false
    readonly property bool folded: picking || effect.folds
    readonly property real chainHeight: folded ? Theme.size(72, 52) : Theme.size(204, 142)

    function change() { picking = offers.begin() }
    // The chain may fold or unfold below the finger, whose second tap still means the same place.
    function tapped(item) {
        const at = item.mapToItem(root, 0, 0)
        secondTap.x = at.x; secondTap.y = at.y
        secondTap.width = item.width; secondTap.height = item.height
        const was = folded
        chain.select(item.index)
        if (folded !== was) waiting.restart()
    }

    ChainStrip {
        id: chain
        room: root.width
        compact: Theme.compact
        onBroken: (name) => Dialogs.alert(name + " is off", "It broke while it played. The rest of the sound goes on.")
    }
    EffectPanel {
        id: effect
        compact: Theme.compact
        size: Qt.size(slab.width, slab.height - Theme.panelLip)
        onTurned: (label, text) => Touched.show(label, text)
    }
    FxPicker { id: offers }
    Connections {
        target: SoundFlow
        function onPresetLoaded() { root.picking = false }
        function onFailed(what) { Dialogs.alert("Your last sound", what) }
    }
    onVisibleChanged: if (!visible) picking = false

    // The string runs through the panel, too.
    Rectangle {
        visible: !root.picking
        x: -4
        y: slab.y + (slab.item?.stringY ?? 0) - height / 2
        width: root.width + 4
        height: Theme.size(4, 3)
        color: Theme.light
    }
    FxStrip {
        visible: !root.folded
        width: parent.width
        height: root.chainHeight
        strip: chain
        onTapped: (tile) => root.tapped(tile)
        onMenuWanted: (tile) => menu.openAt(tile)
        onChangeWanted: root.change()
    }
    FxChips {
        visible: root.folded
        width: parent.width
        strip: chain
        onTapped: (chip) => root.tapped(chip)
        onChangeWanted: root.change()
    }
    Loader {
        id: slab
        visible: !root.picking
        x: Theme.margin
        y: root.folded ? Theme.size(76, 54) : Theme.size(212, 148)
        width: parent.width - 2 * x
        height: presets.y - y - Theme.size(2, 1)

        readonly property string editor: effect.editor
        onEditorChanged: setSource(editor, { panel: effect })
    }
    Loader {
        active: root.picking
        y: root.chainHeight
        width: parent.width
        height: parent.height - y
        sourceComponent: FxPickerView {
            picker: offers
            onFinished: root.picking = false
        }
    }
    FingerArea {
        id: secondTap
        visible: waiting.running
        onTapped: root.change()
        Timer { id: waiting; interval: Application.styleHints.mouseDoubleClickInterval }
    }
    FxMenu {
        id: menu
        actions: ["Change"].concat(effect.actions)
        onPicked: (index) => index === 0 ? root.change() : effect.act(index - 1)
    }
    PresetStrip {
        id: presets
        visible: !root.picking
        y: parent.height - height
        width: parent.width
    }
}
