import QtQuick
import Voxari

// The entries of a folder: a tap chooses one, or renames it while the list is edited.
//   manager   a FileManagerController
Popover {
    id: root
    required property var manager

    onAboutToShow: { entries.editing = false; manager.setShown(true) }
    onOpened: entries.centre(manager.markedRow())
    onClosed: manager.setShown(false)
    contentItem: ItemList { id: entries; list: root.manager.list; raised: !root.full; implicitWidth: 560; implicitHeight: 420 }

    Connections {
        target: root.manager
        function onTapped(name) {
            if (!entries.editing) { root.close(); root.manager.select(name) }
            else if (root.manager.canRename) Dialogs.prompt("", name, (to) => root.manager.rename(name, to), "Rename")
        }
        function onRemovalWanted(name) {
            Dialogs.confirm(`Delete "${name}"?`, "", "Delete", () => root.manager.remove(name), true)
        }
        function onFailed(reason) { Dialogs.alert("Failed", reason) }
    }
}
