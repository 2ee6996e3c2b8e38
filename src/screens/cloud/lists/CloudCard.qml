import QtQuick
import QtQuick.Templates as T
import Voxari

// A card of a list that can be tapped as a whole.
//   view   the list, which scrolls to it when the keyboard comes
T.AbstractButton {
    id: root
    property Flickable view
    readonly property real radius: Theme.size(22, 14)

    focusPolicy: Qt.StrongFocus
    onVisualFocusChanged: if (visualFocus && view) {
        const top = mapToItem(view.contentItem, 0, 0).y
        view.contentY = Math.max(top + height - view.height, Math.min(view.contentY, top))
    }

    background: Rectangle {
        radius: root.radius
        color: root.pressed ? Theme.edge : Theme.floor
        border { color: Theme.text; width: root.visualFocus ? 4 : 0 }
    }
}
