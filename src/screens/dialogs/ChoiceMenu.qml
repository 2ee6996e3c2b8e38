import QtQuick
import QtQuick.Templates as T
import Voxari

// A popover with rows to choose from. On a tablet it stays open until the player taps beside it, so
// that choices can be compared by ear.
//   texts          of the rows
//   currentIndex   the ticked row; below 0: none
//   staysOpen      after a choice
//   picked(index)
Popover {
    id: root
    property var texts: []
    property int currentIndex: -1
    property bool staysOpen: false
    readonly property int rowHeight: 54
    signal picked(int index)

    onAboutToShow: Qt.callLater(() => rows.positionViewAtIndex(Math.max(0, currentIndex), ListView.Center))

    contentItem: ListView {
        id: rows
        implicitWidth: 296
        implicitHeight: Math.min(420, count * root.rowHeight)
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: root.texts
        keyNavigationEnabled: true
        focus: true
        currentIndex: root.currentIndex
        highlightFollowsCurrentItem: false
        Keys.onReturnPressed: if (currentIndex >= 0) root.picked(currentIndex)
        delegate: T.AbstractButton {
            id: row
            required property int index
            required property string modelData
            readonly property bool chosen: index === root.currentIndex

            width: ListView.view.width
            height: root.rowHeight
            Accessible.name: modelData
            onClicked: {
                root.picked(index)
                if (!root.staysOpen || root.full) root.close()
            }

            background: Rectangle {
                radius: 12
                color: row.pressed ? "#4C4459" : row.chosen ? Theme.glow : "transparent"
            }
            contentItem: Item {
                BodyText {
                    x: 18
                    width: parent.width - 72
                    anchors.verticalCenter: parent.verticalCenter
                    text: row.modelData
                    size: 18
                    elide: Text.ElideRight
                    color: row.chosen ? Theme.light : Theme.text
                }
                Icon {
                    visible: row.chosen
                    width: 24; height: 24
                    x: parent.width - width - 14
                    anchors.verticalCenter: parent.verticalCenter
                    name: "check"
                    lineWidth: 3
                    color: Theme.light
                }
            }
        }
    }
}
