import QtQuick
import QtQuick.Templates as T
import Voxari

// One row of an ItemList: a header, an item or a footer.
//   editing, canRemove, canMove
//   actionText        if not empty, it is lit and has a button with this text
//   clicked(), removed(), acted(button)
//   dropped(middle)   it was moved to there, measured from the top of the list
T.AbstractButton {
    id: root
    required property int index
    required property string kind
    required property string detail
    required property string mark
    required property string secondLine
    required property string face
    required property string picture
    required property bool canEdit
    required property var model    // its text and icon, names that a button has too
    property bool editing: false
    property bool canRemove: false
    property bool canMove: false
    readonly property bool isItem: kind === "item"
    property string actionText
    signal acted(Item button)
    signal removed()
    signal dropped(real middle)

    implicitHeight: !isItem ? Theme.size(52, 38) : secondLine !== "" || face !== "" ? Theme.size(72, 56) : Theme.size(62, 50)
    enabled: isItem
    z: handle.pressed ? 1 : 0
    focusPolicy: Qt.StrongFocus
    text: model.text

    transform: Translate { y: handle.way }

    background: Rectangle {
        radius: Theme.chipRadius
        color: handle.pressed || root.pressed || root.actionText !== "" ? Theme.edge : "transparent"

        Rectangle {
            visible: root.isItem && !handle.pressed
            y: parent.height - 1
            width: parent.width
            height: 1
            color: Theme.edge
        }
        FocusFrame { active: root.visualFocus; around: Theme.tileRadius; outside: 0 }
    }
    contentItem: Item {
        Icon {
            id: sign
            visible: name !== ""
            x: Theme.gap3
            anchors.verticalCenter: parent.verticalCenter
            name: root.model.icon
            color: Theme.soft
        }
        Loader {
            id: cover
            active: root.face !== ""
            x: Theme.gap3
            anchors.verticalCenter: parent.verticalCenter
            width: root.height - 2 * Theme.gap2
            height: width
            sourceComponent: Image {
                source: root.picture
                sourceSize { width: cover.width; height: cover.height }
                asynchronous: true

                NameFace {
                    visible: parent.status !== Image.Ready
                    anchors.fill: parent
                    name: root.face
                    radius: Theme.chipRadius
                    lip: 0
                    stringWidth: 1.5
                }
            }
        }
        TitleText {
            visible: !root.isItem
            x: Theme.gap3
            y: parent.height - height - Theme.gap1
            text: root.text
            size: Theme.mediumTitle
            color: Theme.light
        }
        Column {
            readonly property Item before: cover.active ? cover : sign.visible ? sign : null
            visible: root.isItem
            x: (before ? before.x + before.width : 0) + Theme.gap3
            anchors.verticalCenter: parent.verticalCenter
            width: ends.x - x - Theme.gap3

            BodyText {
                width: parent.width
                text: root.text
                size: Theme.largeText
                elide: Text.ElideRight
            }
            BodyText {
                visible: text !== ""
                width: parent.width
                text: root.secondLine
                size: Theme.smallText
                weight: Font.Medium
                color: Theme.soft
                elide: Text.ElideRight
            }
        }
        Row {
            id: ends
            anchors { right: parent.right; rightMargin: Theme.gap3 }
            height: parent.height
            spacing: Theme.gap2

            BodyText {
                visible: text !== ""
                anchors.verticalCenter: parent.verticalCenter
                text: root.detail
                color: Theme.soft
            }
            Icon {
                visible: name !== "" && !root.editing
                anchors.verticalCenter: parent.verticalCenter
                name: root.mark
                lineWidth: 3
                color: root.mark === "check" ? Theme.light : Theme.soft
            }
            Loader {
                active: root.actionText !== ""
                visible: active
                anchors.verticalCenter: parent.verticalCenter
                sourceComponent: PushButton {
                    height: Theme.touch
                    text: root.actionText
                    onClicked: root.acted(this)
                }
            }
            PushButton {
                visible: root.editing && root.canRemove
                width: Theme.touch
                height: parent.height
                look: "danger"
                background: null
                icon.name: "trash"
                Accessible.name: "Delete " + root.text
                onClicked: root.removed()
            }
            MouseArea {
                id: handle
                property real start: 0
                property real way: 0

                visible: root.editing && root.canMove
                width: Theme.touch
                height: parent.height
                preventStealing: true
                onPressed: (mouse) => start = mapToItem(root.parent, 0, mouse.y).y
                onPositionChanged: (mouse) => way = mapToItem(root.parent, 0, mouse.y).y - start
                onReleased: {
                    const middle = root.y + way + root.height / 2
                    way = 0
                    root.dropped(middle)
                }
                onCanceled: way = 0

                Column {    // to take hold of
                    anchors.centerIn: parent
                    spacing: 5
                    Repeater {
                        model: 3
                        Rectangle { width: 22; height: 3; radius: 1.5; color: Theme.soft }
                    }
                }
            }
        }
    }
}
