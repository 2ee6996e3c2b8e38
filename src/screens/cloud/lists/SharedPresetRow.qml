import QtQuick
import Voxari

// A shared preset in a list.
//   canLike
//   clicked(), liked(), authorTapped(), saveTapped(button)
CloudCard {
    id: root
    required property string presetId
    required property string name
    required property string description
    required property var author
    required property string postInfo
    required property string feedback
    required property string picture
    required property bool isLiked
    property bool canLike: false
    readonly property real inset: Theme.size(10, 6)
    signal liked()
    signal authorTapped()
    signal saveTapped(Item button)

    height: Math.max(tile.height, words.height) + 2 * inset
    Accessible.name: name

    CloudPicture {
        id: tile
        x: root.inset
        anchors.verticalCenter: parent.verticalCenter
        width: Theme.size(98, 66)
        height: width
        radius: Theme.size(14, 9)
        address: root.picture
        name: root.name
    }
    Column {
        id: words
        x: tile.x + tile.width + Theme.size(22, 12)
        anchors.verticalCenter: parent.verticalCenter
        width: buttons.x - x - Theme.gap3
        spacing: Theme.size(4, 2)

        TitleText {
            width: parent.width
            text: root.name
            size: Theme.size(27, 19)
            maximumLineCount: 1
            elide: Text.ElideRight
        }
        BodyText {
            visible: text !== ""
            width: parent.width
            text: root.description
            weight: Font.Medium
            wrapMode: Text.Wrap
            maximumLineCount: 3
            elide: Text.ElideRight
        }
        Flow {
            width: parent.width
            topPadding: Theme.size(4, 1)
            spacing: Theme.gap3

            BodyText {
                id: info
                width: Math.min(implicitWidth, words.width)
                text: root.postInfo
                size: Theme.size(15, 12)
                color: nameArea.pressed ? Theme.light : Theme.soft
                maximumLineCount: 1
                elide: Text.ElideRight

                TextMetrics { id: authorName; font: info.font; text: root.author.userprofile?.full_name ?? "" }
                MouseArea {
                    id: nameArea
                    anchors { top: parent.top; bottom: parent.bottom; topMargin: -4; bottomMargin: -root.inset - 4 }
                    width: Math.min(info.width, Math.max(Theme.touch, authorName.advanceWidth))
                    onClicked: root.authorTapped()
                }
            }
            BodyText {
                id: counts
                text: root.feedback
                size: info.size
                color: Theme.soft
            }
        }
    }
    // A touch on a button that is disabled must not reach the row, which would change the sound.
    MouseArea { anchors.fill: buttons }
    Row {
        id: buttons
        anchors { right: parent.right; rightMargin: Theme.size(16, 10); verticalCenter: parent.verticalCenter }
        height: Theme.size(76, 54)
        spacing: Theme.cardGap

        LikeButton { visible: root.canLike; height: parent.height; on: root.isLiked; onClicked: root.liked() }
        SaveToButton { height: parent.height; onClicked: root.saveTapped(this) }
    }
}
