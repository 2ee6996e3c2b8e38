import QtQuick
import QtQuick.Templates as T
import Voxari

// A panel that hangs from the control that opened it, while the rest lies under a shade. When
// compact it fills the window and has a way "Back".
//   anchorItem      the control it belongs to
//   title           shown when compact
//   contentWidth, contentHeight   of what is inside, by the content's implicit size
//   full            fills the window
//   fromBar         it hangs from the top bar, which stays bright
//   ofEffect        it belongs to an effect of the chain, and closes when another preset comes
//   open(), close(), closed()
T.Popup {
    id: root
    property Item anchorItem
    property string title
    property bool fromBar: false
    property bool ofEffect: false
    property bool full: Theme.compact
    readonly property FocusReturn focusReturn: FocusReturn { within: root.parent }
    readonly property real headHeight: 60
    readonly property rect anchorRect: visible && anchorItem && parent ? placeOf(anchorItem) : Qt.rect(0, 0, 0, 0)
    readonly property bool below: anchorRect.y + anchorRect.height + 18 + height <= (parent ? parent.height : 0) - 4
        || anchorRect.y < (parent ? parent.height : 0) / 2

    // A binding doesn't see what mapToItem reads. So the places of the item and of all that it lies
    // in are read here, and the panel follows when the window changes size.
    function placeOf(item) {
        const places = []
        for (let one = item; one; one = one.parent) places.push(one.x, one.y)
        return item.mapToItem(parent, 0, 0, item.width, item.height)
    }
    function clamped(at, size, room) { return Math.round(Math.max(8, Math.min(at, room - size - 8))) }

    parent: T.Overlay.overlay
    modal: true
    dim: true
    focus: true
    padding: 8
    topPadding: full ? headHeight + 8 : 8
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutside
    width: full && parent ? parent.width : implicitContentWidth + leftPadding + rightPadding
    height: full && parent ? parent.height : Math.min(implicitContentHeight + topPadding + bottomPadding, parent ? parent.height - 16 : 480)
    x: full || !parent ? 0 : clamped(anchorRect.x + (anchorRect.width - width) / 2, width, parent.width)
    y: full || !parent ? 0 : clamped(below ? anchorRect.y + anchorRect.height + 18 : anchorRect.y - 18 - height,
                                     height, parent.height)
    onAboutToShow: focusReturn.remember()
    onClosed: focusReturn.giveBack()

    readonly property Connections presets: Connections {
        target: root.ofEffect ? SoundFlow : null
        function onPresetLoaded() { root.close() }
    }

    T.Overlay.modal: Item {
        component Shade: Rectangle { height: parent.height - y; color: "#99000000" }
        Shade { width: root.fromBar ? Theme.railWidth : parent.width }
        Shade {
            visible: root.fromBar
            x: Theme.railWidth
            y: Theme.barHeight
            width: parent.width - x
        }
    }

    background: Item {
        id: backdrop

        Rectangle {    // half of it shows, as an arrow to the control
            visible: !root.full && root.anchorItem !== null
            width: 25; height: 25
            x: root.anchorRect.x + root.anchorRect.width / 2 - root.x - width / 2
            y: (root.below ? 0 : root.height) - height / 2
            rotation: 45
            antialiasing: true
            color: Theme.riser
        }
        Rectangle {
            anchors.fill: parent
            radius: root.full ? 0 : 20
            color: root.full ? Theme.stage : Theme.riser
            border { color: Theme.edge; width: root.full ? 0 : 1 }
        }
        PushButton {
            parent: backdrop.parent    // the popup keeps all presses from its background
            visible: root.full
            x: Theme.margin; y: 8
            height: root.headHeight - 12
            text: "Back"
            icon.name: "left"
            onClicked: root.close()
        }
        TitleText {
            visible: root.full
            anchors.horizontalCenter: parent.horizontalCenter
            y: 16
            text: root.title
            size: Theme.largeTitle
        }
    }
}
