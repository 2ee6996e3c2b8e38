import QtQuick
import Voxari

// Turns the pages of a panel: two arrows at the right with the page's name between them, and a
// swipe sideways, also one that begins on a control above it.
//   names   of the pages
//   page    the one that is shown; the answer to turned() comes back by the binding
FingerArea {
    id: root
    property var names: []
    property point start
    property int page: 0
    // A line breaks before "1 to 8", not within it.
    readonly property string name: (names[page] ?? "").replace(/\d.*\d/, (run) => run.replace(/ /g, "\u00a0"))
    signal turned(int page)

    function turn(way) {
        if (page + way >= 0 && page + way < names.length) turned(page + way)
    }

    // Pale at the last page, but not disabled: it would lose the keyboard's focus.
    component Arrow: PushButton {
        required property bool leads
        width: Theme.size(56, 48)
        height: Theme.size(72, 56)
        opacity: leads ? 1 : 0.38
    }

    visible: names.length > 1
    takesSlides: true
    onPressedChanged: {
        if (pressed) return start = finger
        const dx = finger.x - start.x
        if (Math.abs(dx) > Math.max(Theme.touch, Math.abs(finger.y - start.y))) turn(dx < 0 ? 1 : -1)
    }

    Column {
        anchors { right: parent.right; rightMargin: Theme.size(8, 5); verticalCenter: parent.verticalCenter }
        spacing: Theme.gap2

        Arrow {
            icon.name: "left"
            leads: root.page > 0
            Accessible.name: "Previous page"
            onClicked: root.turn(-1)
        }
        BodyText {
            x: -4
            width: Theme.size(56, 48) - 2 * x
            height: Theme.size(76, 64)
            text: root.name + "\n" + (root.page + 1) + "/" + root.names.length
            size: Theme.tinyText
            color: Theme.soft
            wrapMode: Text.Wrap
            fontSizeMode: Text.Fit
            minimumPixelSize: 12
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        Arrow {
            icon.name: "right"
            leads: root.page < root.names.length - 1
            Accessible.name: "Next page"
            onClicked: root.turn(1)
        }
    }
}
