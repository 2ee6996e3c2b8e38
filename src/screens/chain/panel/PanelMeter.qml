import QtQuick
import Voxari

// A meter on a panel: its label and its reading above a row of blocks.
//   level   0 to 1
//   live    false while its effect is off
Item {
    id: root
    property string label
    property string valueText
    property alias level: blocks.level
    property bool live: true

    Item {
        anchors.centerIn: parent
        width: parent.width - Theme.gap4
        height: name.height + blocks.height + 2

        BodyText {
            id: name
            width: parent.width
            text: root.label
            size: Theme.tinyText
            color: root.live ? Theme.text : Theme.soft
            elide: Text.ElideRight
        }
        BodyText {
            visible: name.contentWidth + width + 4 <= parent.width
            anchors.right: parent.right
            text: root.valueText
            size: Theme.tinyText
            weight: Font.Bold
            color: Theme.light
        }
        BlockMeter {
            id: blocks
            anchors.bottom: parent.bottom
            width: parent.width
            height: Theme.size(12, 9)
        }
    }
}
