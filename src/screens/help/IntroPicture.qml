import QtQuick
import Voxari

// A page that is one picture: at its own size where that fits, and filling a small window.
//   source, shadow
Item {
    id: root
    property alias source: picture.source
    property bool shadow: false

    Image {
        id: picture
        anchors.centerIn: parent
        width: Theme.compact ? root.width : Math.min(root.width, implicitWidth)
        height: Theme.compact ? root.height : Math.min(root.height, implicitHeight)
        fillMode: Image.PreserveAspectCrop

        Rectangle {
            visible: root.shadow
            anchors { fill: parent; margins: -3 }
            z: -1
            color: Qt.alpha(Theme.text, 0.5)
        }
    }
}
