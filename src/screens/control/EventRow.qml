import QtQuick
import QtQuick.Templates as T
import Voxari

// A folder or an event in the picker.
//   node   {title, detail, icon}
//   mark   the icon at its end
T.AbstractButton {
    id: root
    required property var node
    property bool chosen: false
    property string mark

    implicitHeight: Theme.size(72, 54)
    text: node.title
    focusPolicy: Qt.StrongFocus

    background: Rectangle {
        radius: Theme.tileRadius
        color: root.pressed ? Theme.edge : root.chosen ? Theme.glow : Theme.floor
        border { color: Theme.text; width: root.visualFocus ? 3 : 0 }
    }
    contentItem: Item {
        Icon {
            x: Theme.gap4
            anchors.verticalCenter: parent.verticalCenter
            width: 26; height: 26
            name: root.node.icon
            color: root.chosen ? Theme.light : Theme.soft
        }
        Column {
            x: 26 + 2 * Theme.gap4
            width: parent.width - x - 40
            anchors.verticalCenter: parent.verticalCenter

            BodyText { text: root.text; size: Theme.largeText }
            BodyText {
                width: parent.width
                elide: Text.ElideRight
                text: root.node.detail
                size: Theme.tinyText
                color: Theme.soft
            }
        }
        Icon {
            visible: root.mark !== ""
            anchors { right: parent.right; rightMargin: Theme.gap3; verticalCenter: parent.verticalCenter }
            width: 24; height: 24
            name: root.mark
            color: Theme.light
        }
    }
}
