import QtQuick
import Voxari

// Sections on the left, rows of the chosen one on the right. Compact: first the sections, then the
// rows in their place.
Item {
    id: root
    // What was opened, from the section down.
    property var opened: []
    readonly property var path: opened.length === 0 && !Theme.compact ? ["Sound"] : opened
    readonly property bool rowsShown: path.length > 0

    Connections {
        target: Navigation
        function onSectionWanted(section) { root.opened = [section] }
    }
    SettingsSections {
        visible: !Theme.compact || !root.rowsShown
        x: Theme.margin
        y: Theme.margin
        width: Theme.size(288, root.width - 2 * x)
        height: root.height - 2 * y
        current: root.path[0] ?? ""
        onPicked: (file) => root.opened = [file]
    }
    Rectangle {
        visible: !Theme.compact || root.rowsShown
        x: Theme.compact ? Theme.margin : 320
        y: Theme.margin
        width: root.width - x - Theme.margin
        height: root.height - 2 * y
        radius: Theme.panelRadius
        color: Theme.floor

        PushButton {
            id: back
            visible: Theme.compact || root.path.length > 1
            x: Theme.gap3
            y: Theme.gap2
            look: "quiet"
            text: "Back"
            icon.name: "left"
            onClicked: root.opened = root.path.slice(0, -1)
        }
        TitleText {
            visible: back.visible
            anchors { horizontalCenter: parent.horizontalCenter; verticalCenter: back.verticalCenter }
            text: rows.title
            size: Theme.largeTitle
        }
        SettingsList {
            id: rows
            x: Theme.size(28, 16) - inset
            y: back.visible ? back.y + back.height : Theme.size(4, 0)
            width: parent.width - 2 * x
            height: parent.height - y - Theme.size(16, 8)
            file: root.path[root.path.length - 1] ?? ""
            onOpened: (file) => root.opened = root.path.concat(file)
        }
    }
}
