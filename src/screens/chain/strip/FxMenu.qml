import QtQuick
import Voxari

// What can be done with the chosen effect. Hangs from its tile.
//   actions   { text, act, destroys } each; the last makes it red
Popover {
    id: root
    property var actions: []

    full: false
    ofEffect: true
    function openAt(tile) {
        anchorItem = tile
        open()
    }
    onOpened: if (InputUse.byKeys) InputUse.steer(contentItem.children[0])
    contentItem: Row {
        spacing: Theme.gap2
        Repeater {
            model: root.actions
            PushButton {
                required property int index
                required property var modelData
                raised: true
                text: modelData.text
                look: modelData.destroys ? "danger" : "plain"
                onClicked: {
                    root.close()
                    root.actions[index].act()
                }
            }
        }
    }
}
