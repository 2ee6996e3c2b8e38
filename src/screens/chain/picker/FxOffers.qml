import QtQuick
import QtQuick.Templates as T
import Voxari

// The tiles of the picker, in as many rows as have room, scrolling sideways.
//   picker   the FxPicker behind it
//   kept()   the player has decided on the effect that is marked
GridView {
    id: root
    required property FxPicker picker
    property bool changes: false
    signal kept()

    readonly property real gap: Theme.size(14, 9)
    readonly property size designed: Theme.size(Qt.size(150, 167), Qt.size(112, 140))
    readonly property int rows: Math.max(2, Math.floor(height / (designed.height + gap) + 0.45))

    function showMarked() {
        currentIndex = Math.max(0, picker.current)
        forceLayout()    // or the view would scroll back to its start
        reveal()
    }
    // With a little of its neighbours, and room for its frames.
    function reveal() {
        const left = originX + Math.floor(currentIndex / rows) * cellWidth
        scrollTo(Math.max(left + cellWidth + leftMargin - width, Math.min(contentX, left - leftMargin)))
    }
    function scrollTo(x) {
        const last = originX + Math.ceil(count / rows) * cellWidth + rightMargin - width
        contentX = Math.max(originX - leftMargin, Math.min(last, x))
    }
    function tryOrKeep(event) {
        if (!event.isAutoRepeat) currentIndex === picker.current ? kept() : picker.pick(currentIndex)
    }

    leftMargin: Theme.size(22, 16)
    rightMargin: leftMargin - gap
    flow: GridView.FlowTopToBottom
    cellHeight: Math.floor(Math.min(height / rows, 1.15 * (designed.height + gap)))
    cellWidth: Math.round(designed.width * Math.max(1, (cellHeight - gap) / designed.height)) + gap
    cacheBuffer: cellWidth
    boundsBehavior: Flickable.StopAtBounds
    highlightFollowsCurrentItem: false
    activeFocusOnTab: true
    model: changes ? null : picker
    Component.onCompleted: Qt.callLater(showMarked)
    onWidthChanged: Qt.callLater(showMarked)
    onHeightChanged: Qt.callLater(showMarked)
    onCurrentIndexChanged: if (InputUse.byKeys) reveal()
    onActiveFocusChanged: if (activeFocus && InputUse.byKeys) reveal()
    Keys.onReturnPressed: (event) => tryOrKeep(event)
    Keys.onEnterPressed: (event) => tryOrKeep(event)
    Keys.onSpacePressed: picker.pick(currentIndex)

    Connections {
        target: root.picker
        // The list that goes stops rolling, and takes back the tiles that it has asked for ahead.
        function onModelAboutToBeReset() {
            root.cancelFlick()
            root.changes = true
        }
        function onModelReset() {
            root.changes = false
            Qt.callLater(root.showMarked)
        }
    }
    MouseArea {    // a notch of the wheel is a column
        parent: root
        anchors.fill: parent
        acceptedButtons: Qt.NoButton
        onWheel: (wheel) => root.scrollTo(root.contentX - (wheel.angleDelta.x + wheel.angleDelta.y) / 120 * root.cellWidth)
    }

    // Column by column: a face is painted when it appears.
    populate: Transition {
        id: entry
        SequentialAnimation {
            PropertyAction { properties: "ready"; value: false }
            PauseAnimation { duration: 62 * Math.max(0, Math.floor((entry.ViewTransition.destination.x - root.contentX) / root.cellWidth)) }
            PropertyAction { properties: "ready"; value: true }
            NumberAnimation { properties: "opacity"; from: 0; to: 1; duration: 125 }
        }
    }

    delegate: T.AbstractButton {
        id: tile
        required property int index
        required property var model
        property bool ready: true

        width: root.cellWidth - root.gap
        height: root.cellHeight - root.gap + topPadding
        topPadding: 6
        z: GridView.isCurrentItem ? 2 : 1
        focusPolicy: Qt.NoFocus
        Accessible.name: model.name
        Accessible.description: model.kind
        onClicked: {
            root.currentIndex = index
            root.picker.pick(index)
        }
        onDoubleClicked: root.kept()

        contentItem: Loader {
            active: tile.ready
            sourceComponent: FaceTile {
                key: tile.model.key
                name: tile.model.name
                kind: tile.model.kind
                category: tile.model.category
                figure: tile.model.figure
                picture: tile.model.picture
                controls: tile.model.controls
                growth: tile.width / root.designed.width
                nameSize: Math.round(Theme.size(20, 15) * growth)
                chosen: tile.index === root.picker.current
                pressed: tile.pressed

                FocusFrame {
                    active: InputUse.byKeys && root.activeFocus && tile.GridView.isCurrentItem
                    around: Theme.tileRadius
                }
            }
        }
    }
}
