import QtQuick
import QtQuick.Layouts
import Voxari

// Why the program can't start, for whoever sees no terminal.
Rectangle {
    required property string reason

    width: 560
    height: 300
    color: Theme.stage

    ColumnLayout {
        anchors { fill: parent; margins: Theme.gap5 }
        spacing: Theme.gap4

        TitleText {
            text: "Voxari can't start"
            size: Theme.largeTitle
        }
        BodyText {
            Layout.fillWidth: true
            Layout.fillHeight: true
            text: reason
            weight: Font.Medium
            color: Theme.soft
            wrapMode: Text.Wrap
            elide: Text.ElideRight
        }
        PushButton {
            Layout.alignment: Qt.AlignRight
            Layout.preferredWidth: 150
            Layout.preferredHeight: 60
            focus: true
            text: "Close"
            look: "next"
            onClicked: Qt.quit()
        }
    }
}
