import QtQuick
import Voxari

// Tells a guest what an account is good for.
//   closed()
Rectangle {
    id: root
    signal closed()

    height: Math.max(words.height + 2 * Theme.gap4, close.height)
    radius: Theme.size(20, 13)
    color: Theme.floor

    Column {
        id: words
        x: Theme.gap5
        anchors.verticalCenter: parent.verticalCenter
        width: close.x - x - Theme.gap3

        TitleText { text: "Welcome to Cloud"; size: Theme.size(26, 18) }
        BodyText {
            width: parent.width
            text: "Hear and save the featured presets. With an account you can search all of them, like, comment and share your own."
            size: Theme.smallText
            weight: Font.Medium
            color: Theme.soft
            wrapMode: Text.Wrap
        }
    }
    PushButton {
        id: close
        anchors { right: parent.right; rightMargin: Theme.gap4; verticalCenter: parent.verticalCenter }
        width: Theme.touch
        height: Theme.touch
        icon.name: "close"
        iconSize: Theme.size(22, 18)
        Accessible.name: "Close"
        onClicked: root.closed()
    }
}
