import QtQuick
import Voxari

// A page in a CloudStack. All but the lowest have a head with "Back". What is declared in it lies
// below the head.
//   title
//   actions      buttons at the right of the head
//   coversTabs   it takes the room of the tabs, too
Item {
    id: root
    required property var stack
    readonly property HarvoCloudNavigationViewController browser: stack.browser
    property string title
    property bool coversTabs: false
    property alias actions: buttons.data
    default property alias content: body.data

    anchors.fill: parent
    visible: stack.current === root
    Keys.onEscapePressed: stack.pop()
    onVisibleChanged: if (visible && head.visible && InputUse.byKeys) InputUse.steer(back)

    Item {
        id: head
        visible: root.stack.pages.indexOf(root) > 0
        width: parent.width
        height: Theme.size(62, 47)

        PushButton {
            id: back
            height: head.height
            text: "Back"
            icon.name: "left"
            onClicked: root.stack.pop()
        }
        TitleText {
            anchors { fill: parent; leftMargin: back.width + Theme.gap5; rightMargin: buttons.width + Theme.gap3 }
            verticalAlignment: Text.AlignVCenter
            text: root.title
            size: Theme.largeTitle
            maximumLineCount: 1
            elide: Text.ElideRight
        }
        Row {
            id: buttons
            anchors.right: parent.right
            height: head.height
            spacing: Theme.cardGap
        }
    }
    Item {
        id: body
        anchors { fill: parent; topMargin: head.visible ? head.height + Theme.cardGap : 0 }
    }
}
