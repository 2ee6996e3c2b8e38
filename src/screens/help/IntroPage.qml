import QtQuick
import QtQuick.Layouts
import Voxari

// A page of the tutorial: a title, a text, and between them a picture or whatever lies inside.
//   title, text, image, color, titleSize, textSize
//   unit   a hundredth of the height of what lies inside, which is centred and takes no touches
Item {
    id: root
    property string title
    property string text
    property url image
    property color color: Theme.text
    property int titleSize: Math.round(Math.max(Theme.size(40, 28), Math.min(height / 13, width / 15)))
    property int textSize: Math.round(Math.max(Theme.size(20, 16), height / 27))
    readonly property real unit: Math.min(room.height / 100, room.width / 330)
    default property alias content: middle.data

    ColumnLayout {
        anchors { fill: parent; margins: Theme.gap6; bottomMargin: Theme.gap5 }
        spacing: Theme.gap3

        TitleText {
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignHCenter
            text: root.title
            size: root.titleSize
            color: root.color
            wrapMode: Text.Wrap
        }
        Item {
            id: room
            Layout.fillWidth: true
            Layout.fillHeight: true

            Image {
                anchors.fill: parent
                source: root.image
                fillMode: Image.PreserveAspectFit
            }
            Item {
                id: middle
                anchors.centerIn: parent
                width: 330 * root.unit
                height: 100 * root.unit
            }
            MouseArea { anchors.fill: parent }
        }
        BodyText {
            Layout.fillWidth: true
            Layout.minimumHeight: 3.7 * root.textSize    // the same room above on every page
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            text: root.text
            size: root.textSize
            weight: Font.Medium
            color: root.color
            wrapMode: Text.Wrap
        }
    }
}
