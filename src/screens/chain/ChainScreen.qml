import QtQuick
import Voxari

// The chain, the panel of the effect that was chosen in it, and the presets.
Item {
    id: root
    property bool picking: false
    readonly property bool folded: picking || effect.folds
    readonly property real chainHeight: folded ? Theme.size(72, 52) : Math.round(Theme.size(204, 142) * Theme.growth)
    // Where the panel begins and ends.
    readonly property real belowTiles: Math.round(Theme.size(212, 148) * Theme.growth)
    readonly property real belowChips: Theme.size(76, 54)
    readonly property real panelEnd: presets.y - Theme.size(2, 1)

    // While an imported pedal waits, every kind of tap on an effect gives it that place, and an amp
    // is only chosen.
    function takesPedal(place) { return Packs.placeWaitingPedal(place) || Packs.waitingPedal !== "" }
    function change() { if (!takesPedal(chain.current)) picking = offers.begin() }
    // The chain may fold or unfold below the finger, whose second tap still means the same place.
    function tapped(item) {
        if (Packs.placeWaitingPedal(item.index)) return
        const at = item.mapToItem(root, 0, 0)
        secondTap.x = at.x; secondTap.y = at.y
        secondTap.width = item.width; secondTap.height = item.height
        const was = folded
        chain.select(item.index)
        if (folded !== was) waiting.restart()
    }
    // The menu is that of the chosen effect, and hangs from its tile or its chip.
    function showMenu(place) {
        if (takesPedal(place)) return
        chain.select(place)
        menu.openAt((folded ? chips : tiles).itemAt(place))
    }

    // The keyboard stays with the chain when that folds or unfolds, and returns from the picker.
    function keepFocus() { (folded ? chips : tiles).focusOn(chain.current) }
    onFoldedChanged: if (!picking && (tiles.activeFocus || chips.activeFocus)) keepFocus()
    onPickingChanged: {
        if (picking) return
        offers.end()
        if (visible && InputUse.byKeys) Qt.callLater(keepFocus)
    }

    ChainStrip {
        id: chain
        room: root.width
        growth: Theme.growth
        compact: Theme.compact
        onBroken: (name) => Dialogs.alert(name + " is off", "It broke while it played. The rest of the sound goes on.")
    }
    EffectPanel {
        id: effect
        compact: Theme.compact
        size: Qt.size(slab.width, root.panelEnd - root.belowTiles - Theme.panelLip)
        foldGain: root.belowTiles - root.belowChips
        shown: slab.visible
        onTurned: (label, text) => Touched.show(label, text)
    }
    FxPicker { id: offers }
    Connections {
        target: SoundFlow
        function onPresetLoaded() {
            root.picking = false
            waiting.stop()
        }
        function onFailed(what) { Dialogs.alert("Your last sound", what) }
        function onPresetFailed(name, why) { Dialogs.alert(name || "This preset can't be played", why) }
    }
    Connections {
        target: Packs
        function onWaitingPedalChanged() { root.leave() }
    }
    // Nothing was chosen in the picker.
    function leave() {
        offers.leave()
        picking = false
    }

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
        id: tiles
        visible: !root.folded
        width: parent.width
        height: root.chainHeight
        strip: chain
        onTapped: (tile) => root.tapped(tile)
        onMenuWanted: (tile) => root.showMenu(tile.index)
        onChangeWanted: root.change()
    }
    FxChips {
        id: chips
        visible: root.folded
        width: parent.width
        strip: chain
        hasMenu: !root.picking && effect.actions.length > 0
        onTapped: (chip) => root.tapped(chip)
        onMenuWanted: (chip) => root.showMenu(chip.index)
        onChangeWanted: root.change()
    }
    Loader {
        id: slab
        visible: !root.picking
        x: Theme.margin
        y: effect.folds ? root.belowChips : root.belowTiles
        width: parent.width - 2 * x
        height: root.panelEnd - y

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
    WaitingPedalHint {
        x: slab.x
        y: slab.y
        width: slab.width
    }
    FingerArea {
        id: secondTap
        awaited: true
        visible: waiting.running
        onTapped: root.change()
        Timer { id: waiting; interval: Application.styleHints.mouseDoubleClickInterval }
    }
    FxMenu {
        id: menu
        actions: [{ text: "Change", act: () => root.change() }].concat(effect.actions)
    }
    PresetStrip {
        id: presets
        visible: !root.picking
        y: parent.height - height
        width: parent.width
    }
}
