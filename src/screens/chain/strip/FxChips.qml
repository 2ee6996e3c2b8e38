import QtQuick
import Voxari

// The chain folded to names, where a panel or the picker needs its room.
//   strip     the ChainStrip behind it
//   hasMenu   more can be done with the chosen effect than changing it
FocusScope {
    id: root
    required property ChainStrip strip
    property bool hasMenu: false
    readonly property real gap: Theme.size(11, 8)
    signal tapped(Item chip)
    signal menuWanted(Item chip)
    signal changeWanted()

    function itemAt(place) { return chips.itemAt(place) }
    function focusOn(place) { chips.itemAt(place)?.touch.forceActiveFocus() }

    height: Theme.size(72, 52)

    SignalString {
        x: -4
        anchors.verticalCenter: parent.verticalCenter
        height: 3
        width: root.width + 4
    }
    Repeater {
        id: chips
        model: root.strip
        FxChip {
            id: chip
            strip: root.strip
            hasMenu: root.hasMenu
            step: (root.width - 2 * Theme.margin + root.gap) / Math.max(1, root.strip.count)
            width: step - root.gap
            onTapped: root.tapped(chip)
            onChangeWanted: root.changeWanted()
            touch.onMenuWanted: root.menuWanted(chip)
            touch.onFocusWanted: (place) => root.focusOn(place)
        }
    }
}
