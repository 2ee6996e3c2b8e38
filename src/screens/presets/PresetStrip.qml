import QtQuick
import Voxari

// The bank, four of its places, and arrows to the others.
Item {
    id: root
    readonly property real gap: Theme.cardGap

    implicitHeight: Theme.size(112, 72)

    Connections {
        target: Presets
        function onFailed(title, text) { Dialogs.alert(title, text) }
        function onPageChanged() { places.follow() }
    }
    // A line that blinks for a while teaches the touch that can't be guessed.
    NumberAnimation {
        id: teaching
        property int stage: 11
        property real strength: 1
        running: root.visible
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
        Flickable {
            id: places
            readonly property real pageWidth: width + root.gap
            function follow() { if (!turning.running) contentX = Presets.page * pageWidth }

            width: parent.width - bank.width - 2 * left.width - 3 * root.gap
            height: parent.height
            contentWidth: 8 * pageWidth - root.gap
            flickableDirection: Flickable.HorizontalFlick
            boundsBehavior: Flickable.StopAtBounds
            maximumFlickVelocity: 2 * width    // one page for each swipe
            clip: true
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
                    model: Presets.places
                    PresetPlace {
                        required property int index
                        width: (places.width - 3 * root.gap) / 4
                        height: places.height
                        live: index === Presets.focused
                        hint: teaching.stage > 0 && (live || !exists) ? "Hold to save" : ""
                        hintOpacity: Math.round(teaching.strength * 8) / 8  // few pictures a second
                        onClicked: if (exists) Presets.play(index)
                        onHeld: form.openFor(this, index)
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
