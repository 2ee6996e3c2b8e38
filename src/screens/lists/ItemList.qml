import QtQuick
import Voxari

// A list to search, choose from and put in order.
//   list        a ListModel from C++
//   editing     shows what deletes and moves; the button for it appears where the list allows either
//   raised      lies on a popover
//   actionText  if not empty, the row that was tapped last is lit and has a button with this text
//   acted(button), toTop(), centre(row)
Item {
    id: root
    required property var list
    property bool editing: false
    property bool raised: false
    readonly property bool canEdit: list.allowRemoving || list.allowMoving
    property string actionText
    property int chosen: -1
    signal acted(Item button)

    function toTop() { rows.positionViewAtBeginning() }
    function centre(row) { if (row >= 0) rows.positionViewAtIndex(row, ListView.Center) }

    Connections {
        target: root.list
        function onChanged() { root.chosen = -1 }
    }
    Row {
        id: head
        visible: root.list.allowSearching || root.canEdit
        width: parent.width
        height: visible ? Theme.size(56, 48) : 0
        spacing: Theme.cardGap

        TextEntry {
            visible: root.list.allowSearching
            width: parent.width - (edit.visible ? edit.width + parent.spacing : 0)
            placeholderText: "Search"
            onTextEdited: root.list.searchText = text
        }
        PushButton {
            id: edit
            visible: root.canEdit
            enabled: root.list.searchText === ""
            height: parent.height
            text: root.editing ? "Done" : "Edit"
            on: root.editing
            raised: root.raised
            onClicked: root.editing = !root.editing
        }
    }
    ListView {
        id: rows
        y: head.height + (head.visible ? Theme.gap2 : 0)
        width: parent.width - (index.visible ? index.width : 0)
        height: parent.height - y
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false
        model: root.list
        delegate: ItemRow {
            width: rows.width
            editing: root.editing && root.list.searchText === "" && canEdit
            canRemove: root.list.allowRemoving
            canMove: root.list.allowMoving
            actionText: index === root.chosen ? root.actionText : ""
            onActed: (button) => root.acted(button)
            onClicked: {
                root.chosen = index
                root.list.select(index)
            }
            onVisualFocusChanged: if (visualFocus) rows.positionViewAtIndex(index, ListView.Contain)
            onRemoved: root.list.remove(index)
            // Where its middle lies when the finger lets go.
            onDropped: (middle) => {
                const row = rows.indexAt(1, Math.max(0, Math.min(rows.contentHeight - 1, middle)))
                if (row >= 0) root.list.move(index, row)
            }
        }
        footer: BodyText {
            width: rows.width
            height: text === "" ? 0 : Theme.size(60, 44)
            text: root.list.countText
            color: Theme.soft
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
    ListIndex {
        id: index
        anchors { right: parent.right; top: rows.top; bottom: rows.bottom }
        titles: root.list.indexTitles
        onPicked: (entry) => rows.positionViewAtIndex(root.list.rowOfIndex(entry), ListView.Beginning)
    }
}
