import QtQuick
import Voxari

// What can be done with the chosen effect. Hangs from its tile.
//   actions   the texts
//   picked(index)
Popover {
    id: root
    property var actions: []
    signal picked(int index)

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
                required property string modelData
                raised: true
                text: modelData
                look: modelData === "Delete" ? "danger" : "plain"
                onClicked: {
                    root.close()
                    root.picked(index)
                }
            }
        }
    }
}
