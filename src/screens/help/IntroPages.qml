import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Voxari

// The pages of QKIntroView over the whole window. Swipes, arrow keys and two buttons turn them.
Rectangle {
    id: root
    property int page: 0    // the list loses its place when the window changes size
    readonly property int last: QKIntroView.pages.length - 1
    readonly property Item focusItem: Window.activeFocusItem
    readonly property real cardWidth: Math.min(width - 2 * Theme.gap6, Math.max(900, 0.66 * width))
    readonly property real cardHeight: Math.min(height - 2 * Theme.gap5, Math.max(600, 0.7 * height))

    function turn(by) {
        if (page + by > last) QKIntroView.stopIntro()
        else pages.currentIndex = page = Math.max(0, page + by)
    }

    // A dialog above the pages has the keys while it is open, and doesn't hand them back.
    function takeKeysBack() {
        for (let item = focusItem; item; item = item.parent) {
            if (item === T.Overlay.overlay) return
        }
        if (enabled) forceActiveFocus()
    }

    onFocusItemChanged: Qt.callLater(takeKeysBack)
    color: "#99000000"
    enabled: QKIntroView.playing
    focus: true
    Keys.onLeftPressed: turn(-1)
    Keys.onRightPressed: turn(1)
    Keys.onReturnPressed: turn(1)
    Keys.onSpacePressed: turn(1)
    Keys.onTabPressed: {}    // the focus stays out of what lies below
    Keys.onBacktabPressed: {}

    MouseArea {    // and so do fingers and the wheel
        anchors.fill: parent
        onWheel: {}
    }
    Rectangle {
        anchors.centerIn: parent
        width: root.cardWidth
        height: root.cardHeight
        radius: Theme.panelRadius
        color: Theme.floor
        border { color: Theme.edge; width: 1 }

        ListView {
            id: pages
            anchors { left: parent.left; right: parent.right; top: parent.top; bottom: footer.top; margins: 1 }
            clip: true
            orientation: ListView.Horizontal
            snapMode: ListView.SnapOneItem
            highlightRangeMode: ListView.StrictlyEnforceRange
            highlightMoveDuration: Theme.drawerTime
            model: QKIntroView.pages
            delegate: Loader {
                required property var modelData
                width: pages.width
                height: pages.height
                Component.onCompleted: setSource(modelData.file, modelData.properties)
            }
            onCurrentIndexChanged: if (moving) root.page = currentIndex
            onWidthChanged: Qt.callLater(() => {
                forceLayout()
                positionViewAtIndex(root.page, ListView.Beginning)
                currentIndex = root.page
            })
            onDragEnded: if (root.page === root.last && horizontalOvershoot > 30) root.turn(1)
        }
        RowLayout {
            id: footer
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.gap5 }
            height: Theme.size(60, 48)
            spacing: Theme.cardGap

            FooterButton {
                visible: root.page > 0
                text: "Back"
                onClicked: root.turn(-1)
            }
            Item { Layout.fillWidth: true }
            FooterButton {
                visible: !QKIntroView.hideSkip
                text: "SKIP >>"
                onClicked: QKIntroView.stopIntro()
            }
            FooterButton {
                text: root.page === root.last ? "Play" : "Next"
                look: "next"
                onClicked: root.turn(1)
            }
        }
        Row {
            visible: !QKIntroView.hideIndicator
            anchors.centerIn: footer
            spacing: Theme.gap3

            Repeater {
                model: root.last + 1
                Pick {
                    required property int index
                    width: Theme.size(20, 16)
                    height: width
                    direction: 90
                    color: index === root.page ? Theme.light : Theme.edge
                }
            }
        }
    }

    component FooterButton: PushButton {
        Layout.preferredWidth: Theme.size(150, 120)
        Layout.fillHeight: true
        focusPolicy: Qt.NoFocus
        look: "quiet"
    }
}
