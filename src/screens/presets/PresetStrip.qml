import QtQuick
import Voxari

// The bank, four of its places, and arrows to the others.
Item {
    id: root
    readonly property real gap: Theme.cardGap
    // The place that tells how to save: the one that sounds, or else the first that is shown.
    readonly property int teacher: Math.floor(Presets.sounding / 4) === Presets.page ? Presets.sounding : 4 * Presets.page

    // The keyboard goes to another place, and may take the preset along.
    function step(from, to, moves) {
        if (to === from || to < 0 || to >= slots.count) return
        if (moves) Presets.reorder(Presets.at(from), to)
        Presets.page = Math.floor(to / 4)
        slots.itemAt(to).forceActiveFocus()
    }
    // The focus doesn't stay behind on a page that is gone.
    function keepFocusShown() {
        for (let slot = 0; slot < slots.count; ++slot) {
            if (slots.itemAt(slot)?.activeFocus) return slots.itemAt(4 * Presets.page + slot % 4).forceActiveFocus()
        }
    }

    implicitHeight: Theme.size(112, 72)

    Connections {
        target: Presets
        function onFailed(title, text) { Dialogs.alert(title, text) }
        function onBankRefused(tab, name, title, text) { renaming.askAgain(tab, name, title, text) }
        function onPageChanged() {
            places.follow()
            root.keepFocusShown()
        }
    }
    // A line that blinks for a while teaches the touch that can't be guessed.
    NumberAnimation {
        id: teaching
        property int stage: 11
        property real strength: 1
        running: root.visible && !QKIntroView.playing
        target: teaching
        property: "strength"
        to: (stage - 1) % 2
        duration: 2000
        easing.type: Easing.InOutQuad
        onFinished: if (--stage > 0) restart()
    }
    RenameBank { id: renaming }
    PresetForm { id: form }

    Row {
        x: Theme.margin
        y: Theme.size(14, 6)
        width: parent.width - 2 * x
        height: Theme.size(84, 60)
        spacing: root.gap

        PushButton {
            id: bank
            width: Theme.size(132, 84)
            height: parent.height
            Accessible.name: "Presets of " + Presets.bank
            onClicked: Navigation.show(Navigation.Presets)
            onPressAndHold: renaming.ask(Presets.tab)

            Column {
                anchors.centerIn: parent
                width: parent.width - 2 * Theme.gap2
                TitleText {
                    width: parent.width
                    text: Presets.bank
                    size: Theme.size(23, 16)
                    horizontalAlignment: Text.AlignHCenter
                    elide: Text.ElideRight
                }
                BodyText {
                    width: parent.width
                    text: "Page " + (Presets.page + 1) + " of 8"
                    size: Theme.size(14, 12)
                    color: Theme.soft
                    horizontalAlignment: Text.AlignHCenter
                }
            }
        }
        PushButton {
            id: left
            width: Theme.size(56, 47)
            height: parent.height
            icon.name: "left"
            Accessible.name: "Page before"
            onClicked: Presets.page = (Presets.page + 7) % 8
        }
        Item {
            width: parent.width - bank.width - 2 * left.width - 3 * root.gap
            height: parent.height

            Item {
                anchors { fill: parent; margins: -6 }    // room for the frame of the focus
                clip: true

                Flickable {
                    id: places
                    readonly property real pageWidth: width + root.gap
                    function follow() { if (!turning.running) contentX = Presets.page * pageWidth }

                    anchors { fill: parent; margins: 6 }
                    contentWidth: 8 * pageWidth - root.gap
                    flickableDirection: Flickable.HorizontalFlick
                    boundsBehavior: Flickable.StopAtBounds
                    maximumFlickVelocity: 2 * width    // one page for each swipe
                    onWidthChanged: Qt.callLater(follow)
                    onMovementStarted: turning.stop()
                    onMovementEnded: {
                        turning.page = Math.round(contentX / pageWidth)
                        turning.start()
                    }
                    NumberAnimation {
                        id: turning
                        property int page
                        target: places
                        property: "contentX"
                        to: page * places.pageWidth
                        duration: Theme.tileTime
                        easing.type: Easing.InOutQuad
                        onFinished: Presets.page = page
                    }
                    Row {
                        spacing: root.gap
                        Repeater {
                            id: slots
                            model: Presets.places
                            PresetPlace {
                                required property int index
                                required damaged
                                readonly property bool isShown: Math.floor(index / 4) === Presets.page

                                width: (places.width - 3 * root.gap) / 4
                                height: places.height
                                activeFocusOnTab: isShown || activeFocus
                                live: index === Presets.sounding
                                framed: index === Presets.focused
                                hint: teaching.stage > 0 && (index === root.teacher || !exists) ? "Hold to save" : ""
                                hintOpacity: Math.round(teaching.strength * 8) / 8  // few pictures a second
                                onClicked: Presets.play(index)
                                onArrowed: (dx, dy, moves) => root.step(index, index + dx, moves)
                                onHeld: form.openFor(this, index)
                            }
                        }
                    }
                }
            }
        }
        PushButton {
            width: left.width
            height: parent.height
            icon.name: "right"
            Accessible.name: "Next page"
            onClicked: Presets.page = (Presets.page + 1) % 8
        }
    }
}
