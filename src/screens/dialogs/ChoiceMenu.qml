import QtQuick
import QtQuick.Templates as T
import Voxari

// A popover with rows to choose from. On a tablet it stays open until the player taps beside it, so
// that choices can be compared by ear.
//   texts          of the rows
//   currentIndex   the ticked row; below 0: none
//   staysOpen      after a choice, unless it fills the window
//   closesItself   false where a choice leads to further rows: then whoever hears of it closes
//   picked(index)
Popover {
    id: root
    property var texts: []
    property int currentIndex: -1
    property bool staysOpen: false
    property bool closesItself: true
    readonly property int rowHeight: 54
    signal picked(int index)

    function choose(index) {
        if (index < 0) return
        picked(index)
        if (closesItself && (!staysOpen || full)) close()
    }
    function showChoice() {
        rows.currentIndex = Math.max(0, currentIndex)
        rows.positionViewAtIndex(rows.currentIndex, ListView.Center)
    }

    onOpened: Qt.callLater(showChoice)      // only now the list knows its height

    component More: Icon {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 20; height: 20
        lineWidth: 3
        color: Theme.soft
    }

    contentItem: Item {
        // Above and below a list that is too long, for arrows where it goes on.
        readonly property real lane: root.texts.length * root.rowHeight > height ? 20 : 0
        implicitWidth: 296
        implicitHeight: Math.min(8.25, root.texts.length) * root.rowHeight      // half a row tells that more follow

        More { visible: !rows.atYBeginning; name: "up" }
        More { visible: !rows.atYEnd; y: parent.height - height; name: "down" }
        ListView {
            id: rows
            anchors { fill: parent; topMargin: parent.lane; bottomMargin: parent.lane }
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            model: root.texts
            keyNavigationEnabled: true
            focus: true
            highlightFollowsCurrentItem: false
            onCurrentIndexChanged: if (activeFocus && currentIndex >= 0) positionViewAtIndex(currentIndex, ListView.Contain)
            Keys.onReturnPressed: root.choose(currentIndex)
            Keys.onEnterPressed: root.choose(currentIndex)
            Keys.onSpacePressed: root.choose(currentIndex)
            delegate: T.AbstractButton {
                id: row
                required property int index
                required property string modelData
                readonly property bool chosen: index === root.currentIndex

                width: ListView.view.width
                height: root.rowHeight
                Accessible.name: modelData
                focusPolicy: Qt.NoFocus
                onClicked: root.choose(index)

                background: Rectangle {
                    radius: 12
                    color: row.pressed ? "#4C4459" : row.chosen ? Theme.glow : "transparent"
                    border { color: Theme.text; width: InputUse.byKeys && rows.activeFocus && row.ListView.isCurrentItem ? 4 : 0 }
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
}
