import QtQuick
import Voxari

// A card that leads to a list: its text, and its picture or face.
//   picture   an address on the web
//   isTall    the picture lies above the text, not before it
CloudCard {
    id: root
    property string picture
    property bool isTall: false
    readonly property real inset: Theme.size(10, 6)

    CloudPicture {
        id: tile
        x: root.inset
        y: root.inset
        width: root.isTall ? root.width - 2 * x : height
        height: root.height - y - (root.isTall ? Theme.size(52, 36) : y)
        radius: Theme.size(14, 9)
        address: root.picture
        name: root.text
    }
    TitleText {
        x: (root.isTall ? 0 : tile.x + tile.width) + Theme.size(18, 12)
        y: root.isTall ? tile.y + tile.height : 0
        width: root.width - x - root.inset
        height: root.height - y
        verticalAlignment: Text.AlignVCenter
        text: root.text
        size: Theme.size(26, 18)
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: Theme.tileTitle
        maximumLineCount: 1
        elide: Text.ElideRight
    }
}
