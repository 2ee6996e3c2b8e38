import QtQuick
import Voxari

// Says in the middle of a page why there is nothing to see. Only its button takes touches.
//   icon, title, text
//   action    the text of its button; none if empty
//   acted()
Column {
    id: root
    property string icon: "cloud"
    property string title
    property string text
    property string action
    signal acted()

    anchors.centerIn: parent
    width: Math.min(parent.width - 2 * Theme.gap6, Theme.size(620, 520))
    spacing: Theme.gap4

    Icon {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Theme.size(72, 44)
        height: width
        name: root.icon
        color: Theme.faint
    }
    TitleText {
        width: root.width
        horizontalAlignment: Text.AlignHCenter
        text: root.title
        size: Theme.largeTitle
        wrapMode: Text.Wrap
    }
    BodyText {
        visible: text !== ""
        width: root.width
        horizontalAlignment: Text.AlignHCenter
        text: root.text
        size: Theme.size(18, 15)
        weight: Font.Medium
        color: Theme.soft
        wrapMode: Text.Wrap
    }
    PushButton {
        visible: text !== ""
        anchors.horizontalCenter: parent.horizontalCenter
        look: "next"
        text: root.action
        onClicked: root.acted()
    }
}
