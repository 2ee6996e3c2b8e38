import QtQuick
import Voxari

// A FaceTile with the picture that the player gave to an effect of his own.
//   picture   the file, or ""
FaceTile {
    id: root
    property string picture

    Loader {
        active: root.picture !== ""
        x: Theme.size(6, 5); y: Theme.size(36, 26)
        width: parent.width - 2 * x
        height: parent.height - y - x - Theme.tileLip
        sourceComponent: Image {
            source: "file://" + encodeURI(root.picture)
            sourceSize: Qt.size(2 * width, 0)
            fillMode: Image.PreserveAspectCrop
            asynchronous: true
            clip: true
            opacity: root.on ? 1 : 0.3
        }
    }
}
