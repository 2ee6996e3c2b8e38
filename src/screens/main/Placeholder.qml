import QtQuick
import Voxari

// Stands where a screen will be.
Item {
    property alias title: name.text

    Column {
        anchors.centerIn: parent
        spacing: Theme.gap2

        TitleText {
            id: name
            anchors.horizontalCenter: parent.horizontalCenter
            size: Theme.panelTitle
            color: Theme.soft
        }
        BodyText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: "Not there yet"
            color: Theme.faint
        }
        PushButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: Navigation.isWhole    // no rail to leave by
            text: "Back"
            icon.name: "left"
            onClicked: Navigation.back()
        }
    }
}
