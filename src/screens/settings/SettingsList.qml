import QtQuick
import Voxari

// The rows of one pane of settings, from its description file.
//   file           such as "Sound"
//   title          from the file
//   opened(file)   a row leads to another pane
//   entered(row)   Return was pressed in a row's field
ListView {
    id: root
    property alias file: pane.file
    property alias title: pane.title
    readonly property real inset: 14      // of the texts: the focus frame runs around them
    signal opened(string file)
    signal entered(int row)

    function refresh() { pane.refresh() }
    function focusRow(row) {
        forceLayout()
        itemAtIndex(row)?.focusControl()
    }
    // The first that has no text yet, or the first of all.
    function focusEmptyRow() {
        forceLayout()
        let row = 0
        while (row < count && itemAtIndex(row)?.cell.text !== "") ++row
        focusRow(row % count)
    }
    function showRowOf(item) {
        const row = item ? indexAt(1, item.mapToItem(contentItem, 0, item.height / 2).y) : -1
        if (row >= 0 && item !== root) positionViewAtIndex(row, ListView.Contain)
    }
    // Tab doesn't reach the rows that only tell something.
    function scroll(by) { contentY = Math.max(originY, Math.min(contentY + by, originY + contentHeight - height)) }

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false
    Keys.onUpPressed: scroll(-Theme.size(84, 62))
    Keys.onDownPressed: scroll(Theme.size(84, 62))
    model: SettingsPane { id: pane }
    delegate: SettingsItem {
        width: root.width
        horizontalPadding: root.inset
        onEdited: (to) => pane.edit(index, to)
        onEntered: root.entered(index)
        onTapped: cell.kind === SettingsPane.Page ? root.opened(cell.file) : pane.tap(index)
    }
    Window.onActiveFocusItemChanged: if (InputUse.byKeys && activeFocus) showRowOf(Window.activeFocusItem)
    onFileChanged: positionViewAtBeginning()
    onVisibleChanged: if (visible) pane.refresh()

    Timer {    // the sound card comes and goes by itself
        interval: 500
        repeat: true
        running: root.visible
        onTriggered: pane.refresh()
    }
}
