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

    // A row that fades out, and an arrow: the list goes on there.
    component More: Rectangle {
        property alias sign: sign.name
        readonly property color ground: root.full ? Theme.stage : Theme.riser
        property color upper: ground
        property color lower: ground
        parent: rows
        width: rows.width
        height: root.rowHeight / 2
        gradient: Gradient {
            GradientStop { position: 0; color: upper }
            GradientStop { position: 1; color: lower }
        }
        Icon { id: sign; anchors.centerIn: parent; width: 20; height: 20; lineWidth: 3; color: Theme.soft }
    }
    More { visible: !rows.atYBeginning; sign: "up"; lower: Qt.alpha(ground, 0) }
    More { visible: !rows.atYEnd; y: rows.height - height; sign: "down"; upper: Qt.alpha(ground, 0) }

    contentItem: ListView {
        id: rows
        implicitWidth: 296
        implicitHeight: Math.min(7.5, count) * root.rowHeight      // half a row tells that more follow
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
