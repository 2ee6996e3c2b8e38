import QtQuick
import QtQuick.Templates as T
import Voxari

// The sections of the settings, from the description file "Root-Distribution".
//   current        file of the chosen one
//   picked(file)
ListView {
    id: root
    property string current
    signal picked(string file)

    clip: true
    spacing: Theme.size(8, 4)
    boundsBehavior: Flickable.StopAtBounds
    keyNavigationEnabled: false
    model: SettingsPane { file: "Root-Distribution" }
    delegate: T.AbstractButton {
        id: section
        required property var cell
        readonly property bool chosen: cell.file === root.current

        width: root.width
        height: Theme.size(72, 56)
        focusPolicy: Qt.StrongFocus
        text: cell.title
        onClicked: root.picked(cell.file)

        background: Rectangle {
            radius: Theme.tileRadius
            color: section.chosen || section.pressed ? Theme.edge : Theme.compact ? Theme.floor : "transparent"

            FocusFrame { active: section.visualFocus; around: Theme.tileRadius; outside: 0 }
        }
        contentItem: Item {
            Icon {
                x: Theme.size(20, 14)
                anchors.verticalCenter: parent.verticalCenter
                width: Theme.size(26, 22)
                height: width
                name: section.cell.icon
                color: section.chosen ? Theme.light : Theme.soft
            }
            BodyText {
                x: Theme.size(64, 50)
                anchors.verticalCenter: parent.verticalCenter
                text: section.text
                size: Theme.size(20, 16)
            }
        }
    }
}
