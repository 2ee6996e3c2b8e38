import QtQuick
import QtQuick.Templates as T
import Voxari

// The way to every screen.
Rectangle {
    id: root
    readonly property var places: Navigation.screens.filter((screen) => screen.icon !== "")

    color: Theme.floor

    Repeater {
        model: root.places

        T.AbstractButton {
            id: place
            required property int index
            required property var modelData
            readonly property bool isCurrent: Navigation.place === modelData.id
            readonly property color lettering: isCurrent ? Theme.light : Theme.soft

            y: index * height
            width: root.width
            height: Math.min(Theme.size(100, 60), root.height / root.places.length)
            focusPolicy: Qt.StrongFocus
            text: modelData.name
            onClicked: Navigation.show(modelData.id)

            Rectangle {
                visible: place.isCurrent
                y: (parent.height - height) / 2
                width: 5
                height: parent.height * 0.42
                radius: 2.5
                color: Theme.light
            }
            Rectangle {
                visible: place.isCurrent || place.pressed
                anchors.centerIn: parent
                width: root.width - Theme.size(14, 8)
                height: Math.max(parent.height - Theme.size(14, 8), Theme.size(76, 0))
                radius: Theme.tileRadius
                color: Theme.edge
            }
            Icon {
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height / 2 - Theme.size(27, 21)
                width: Theme.size(32, 24)
                height: width
                name: place.modelData.icon
                color: place.lettering
            }
            BodyText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height / 2 + Theme.size(10, 6)
                text: place.text
                size: Theme.tinyText
                weight: Font.Bold
                color: place.lettering
            }
            FocusFrame { active: place.visualFocus; around: Theme.tileRadius; outside: 0 }
        }
    }
}
