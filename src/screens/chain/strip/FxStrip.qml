import QtQuick
import Voxari

// The chain as a row of tiles on the string of light. Scrolls on free ground when it is too long.
//   strip   the ChainStrip behind it
FocusScope {
    id: root
    required property ChainStrip strip
    property ChainTouch held: null
    signal tapped(Item tile)
    signal menuWanted(Item tile)
    signal changeWanted()

    function itemAt(place) { return tiles.itemAt(place) }
    function focusOn(place) { tiles.itemAt(place)?.touch.forceActiveFocus() }
    // The tile that the keyboard is at, else the chosen one.
    function reveal() {
        const steered = InputUse.byKeys && activeFocus ? root.Window.activeFocusItem?.place : undefined
        const tile = tiles.itemAt(steered ?? strip.current)
        if (!tile || held) return
        const peek = Theme.size(60, 40)      // so much of the next one shows that there is more
        const lowest = tile.slotX + tile.wide + peek - width
        const to = Math.max(lowest, Math.min(row.contentX, tile.slotX - peek))
        scroll.stop()
        scroll.to = Math.max(0, Math.min(to, row.contentWidth - width))
        if (scroll.to !== row.contentX) scroll.start()
    }
    Connections {
        target: root.strip
        function onCurrentChanged() { Qt.callLater(root.reveal) }
        function onArranged() { Qt.callLater(root.reveal) }
    }

    // A tile that is held at an edge takes the row along.
    Timer {
        readonly property real speed: {
            if (!root.held) return 0
            const at = root.held.inRow.x - row.contentX
            return at < 40 ? -9 : at > root.width - 40 ? 9 : 0
        }
        running: speed !== 0 && row.interactive
        interval: 16
        repeat: true
        onTriggered: {
            row.contentX = Math.max(0, Math.min(row.contentWidth - row.width, row.contentX + speed))
            root.held.follow()
        }
    }
    AppSetting { id: line; key: "GUI.showSigPathLine"; initial: true }

    SignalString {
        visible: line.value
        x: -4
        y: Math.round(Theme.size(150, 106) * Theme.growth) - height / 2
        width: root.width + 4
    }
    ChainHint {
        y: Theme.gap1
        width: root.width
        height: Theme.size(52, 34) * Theme.growth
        lifted: {
            const spans = []
            for (let place = 0; stage > 0 && place < tiles.count; ++place) {
                const tile = tiles.itemAt(place)
                if (tile && !tile.on) spans.push({ from: tile.slotX - row.contentX, to: tile.slotX + tile.wide - row.contentX })
            }
            return spans.sort((a, b) => a.from - b.from)
        }
    }
    Flickable {
        id: row
        anchors.fill: parent
        contentWidth: Math.max(width, root.strip.length)
        contentHeight: height
        flickableDirection: Flickable.HorizontalFlick
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentWidth > width
        clip: interactive

        NumberAnimation { id: scroll; target: row; property: "contentX"; duration: Theme.tileTime; easing.type: Easing.InOutQuad }
        Repeater {
            id: tiles
            model: root.strip
            FxThumb {
                strip: root.strip
                showsPick: line.value
                touch.onHeldChanged: root.held = touch.held ? touch : null
                touch.onActiveFocusChanged: if (touch.activeFocus && InputUse.byKeys) Qt.callLater(root.reveal)
                touch.onFocusWanted: (place) => root.focusOn(place)
                chosen: index === root.strip.current
                onTapped: root.tapped(this)
                onChosenAgain: root.menuWanted(this)
                onChangeWanted: root.changeWanted()
            }
        }
    }
}
