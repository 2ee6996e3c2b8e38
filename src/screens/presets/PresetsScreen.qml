import QtQuick
import Voxari

// All places of a bank at once, to put them in order.
Item {
    id: root
    property var marked: []     // in the order in which they were marked
    readonly property real gap: Theme.cardGap
    readonly property real side: Theme.size(width < 1100 ? 190 : 240, 128)
    readonly property real lower: Theme.size(92, 53)
    // Under a title bar on a small screen, the places are large enough for fingers only without the tabs.
    readonly property bool hasTabs: height >= 428
    readonly property real columnWidth: (width - 2 * Theme.margin - side - 4 * gap) / 4

    function toggleMark(slot) {
        marked = marked.includes(slot) ? marked.filter((one) => one !== slot) : marked.concat(slot)
    }
    function filledSlots() {
        const all = []
        for (let slot = 0; slot < 32; ++slot) if (grid.itemAt(slot).exists) all.push(slot)
        return all
    }
    function markAll() {
        marked = filledSlots()
        if (!marked.length) Dialogs.alert("Bank is empty", `There is no preset in ${Presets.bank}.`)
    }
    // The keyboard goes to another place, and may take the preset along.
    function step(from, to, moves) {
        if (to < 0 || to >= grid.count) return
        if (moves) {
            Presets.reorder(Presets.at(from), to)
            marked = []
        }
        grid.itemAt(to).forceActiveFocus()
    }
    function markedSlots() { return marked.map((place) => Presets.at(place)) }
    function transfer(how) {
        const slots = markedSlots()
        const choose = (tab) => {
            how(slots, tab)
            marked = []
        }
        Dialogs.sheet("Choose Bank", Presets.tabs.map((text, tab) => ({ text, act: () => choose(tab) })))
    }
    function remove() { losses.remove(markedSlots(), () => marked = []) }
    onVisibleChanged: marked = []
    Connections {
        target: Presets
        function onBanksChanged() {
            root.marked = []
            field.dragged = -1
        }
    }
    RenameBank { id: renaming }
    PresetForm { id: form }
    PresetDialogs { id: losses }
    BankPicker {
        id: picker
        anchorItem: other
        onBankPicked: (bank) => Presets.openBank(bank)
    }

    ChoiceRow {
        visible: root.hasTabs
        x: Theme.margin
        y: Theme.size(14, 5)
        width: 4 * root.columnWidth + 3 * root.gap
        height: Theme.size(62, 44)
        spacing: root.gap
        texts: Presets.tabs
        currentIndex: Presets.tab
        onPicked: (tab) => Presets.tab = tab
        onHeld: (tab) => renaming.ask(tab)
    }
    PushButton {
        id: other
        x: root.width - Theme.margin - root.side
        y: Theme.size(14, 5)
        width: root.side
        height: Theme.size(62, 44)
        look: "quiet"
        text: root.hasTabs ? "Other bank" : Presets.bank
        textSize: Theme.size(20, 14)
        icon.name: "folder"
        iconSize: Theme.size(28, 20)
        onClicked: picker.open()
        onPressAndHold: if (!root.hasTabs) renaming.ask(Presets.tab)
    }

    Item {
        id: field
        property int dragged: -1
        property int target: -1
        readonly property real pitchX: root.columnWidth + root.gap
        readonly property real pitchY: height / 8

        // Where a place is shown while the dragged one would go to its target.
        function shownAt(slot) {
            if (slot === dragged) return slot
            if (slot > dragged && slot <= target) return slot - 1
            if (slot < dragged && slot >= target) return slot + 1
            return slot
        }
        function slotAt(x, y) {
            const column = Math.max(0, Math.min(3, Math.floor(x / pitchX)))
            return Math.max(0, Math.min(7, Math.floor(y / pitchY))) * 4 + column
        }

        x: Theme.margin
        y: root.hasTabs ? root.lower : other.y
        width: 4 * pitchX
        height: root.height - y - Theme.size(8, 3)

        Repeater {
            id: grid
            model: Presets.places
            PresetPlace {
                id: place
                required property int index
                required damaged
                readonly property int shown: field.dragged < 0 ? index : field.shownAt(index)

                x: shown % 4 * field.pitchX + (lifted ? hand.activeTranslation.x : 0)
                y: Math.floor(shown / 4) * field.pitchY + (lifted ? hand.activeTranslation.y : 0)
                width: root.columnWidth
                height: Math.round(field.pitchY - Theme.size(7.5, 3))
                labelSize: narrow ? Theme.size(19, 16) : 24
                nameSize: narrow ? Theme.size(15, 13) : 19
                live: index === Presets.sounding
                framed: index === Presets.focused
                lifted: hand.active
                movable: true
                marking: true
                marked: root.marked.includes(index)
                onMarkTapped: root.toggleMark(index)
                onClicked: Presets.play(index)
                onArrowed: (dx, dy, moves) => root.step(index, index + dx + 4 * dy, moves)
                onHeld: form.openFor(this, index)

                Behavior on x { enabled: field.dragged >= 0 && !place.lifted; NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad } }
                Behavior on y { enabled: field.dragged >= 0 && !place.lifted; NumberAnimation { duration: Theme.tileTime; easing.type: Easing.InOutQuad } }

                DragHandler {
                    id: hand
                    target: null
                    dragThreshold: place.rested ? 12 : 10000
                    onActiveTranslationChanged: if (active) field.target = field.slotAt(place.x + place.width / 2, place.y + place.height / 2)
                    onActiveChanged: {
                        if (active) {
                            field.target = place.index
                            field.dragged = place.index
                            return
                        }
                        const from = field.dragged    // none if another bank has come
                        field.dragged = -1
                        if (from >= 0 && from !== field.target) Presets.reorder(Presets.at(from), field.target)
                        root.marked = []
                    }
                }
            }
        }
    }

    Rectangle {
        id: card
        // From the lowest window to the designed one, the buttons grow and move apart.
        readonly property real roomy: Math.max(0, Math.min(1, (height - 468) / 160))
        readonly property bool hasHead: height > 349
        readonly property bool hasRoomForHints: done.y - actions.y - actions.height >= hints.height + 12

        function between(least, designed) { return Math.round(least + roomy * (designed - least)) }

        x: root.width - Theme.margin - root.side
        y: root.lower
        width: root.side
        height: root.height - y - Theme.size(16, 6)
        radius: Theme.size(20, 13)
        color: Theme.floor

        Column {
            id: head
            visible: card.hasHead && (card.hasRoomForHints || root.marked.length > 0)
            x: Theme.size(20, 10)
            y: Theme.size(card.between(12, 20), 6)
            width: parent.width - 2 * x
            spacing: Theme.size(6, 0)
            TitleText {
                text: root.marked.length + " marked"
                size: Theme.size(30, 18)
            }
            BodyText {
                width: parent.width
                text: "in " + Presets.bank
                size: Theme.size(16, 12)
                color: Theme.soft
                elide: Text.ElideRight
            }
        }
        BodyText {
            visible: card.hasHead && !head.visible
            x: head.x
            width: parent.width - 1.5 * x
            height: actions.y
            text: "Hold a tab to rename its bank."
            size: Theme.size(16, 12)
            weight: Font.Medium
            color: Theme.soft
            wrapMode: Text.Wrap
            verticalAlignment: Text.AlignVCenter
        }
        Column {
            id: actions
            x: Theme.size(14, 6)
            y: Theme.size(card.between(90, 111), card.hasHead ? 46 : 6)
            width: parent.width - 2 * x
            spacing: Theme.size(card.between(7, 12), 3)

            component Action: PushButton {
                width: actions.width
                height: Theme.size(card.between(53, 64), 47)
                textSize: Theme.size(18, 14)
                iconSize: Theme.size(26, 18)
            }
            Action { enabled: root.marked.length > 0; text: "Copy to..."; icon.name: "copy"; onClicked: root.transfer(Presets.copy) }
            Action { enabled: root.marked.length > 0; text: "Move to..."; icon.name: "move"; onClicked: root.transfer(Presets.move) }
            Action { enabled: root.marked.length > 0; text: "Delete"; icon.name: "trash"; look: "danger"; onClicked: root.remove() }
            Action { text: "Mark all"; look: "quiet"; height: Theme.size(card.between(53, 56), 47); onClicked: root.markAll() }
            Action { enabled: root.marked.length > 0; text: "Mark none"; look: "quiet"; height: Theme.size(card.between(53, 56), 47); onClicked: root.marked = [] }
        }
        BodyText {
            id: hints
            visible: card.hasRoomForHints
            x: head.x
            y: actions.y + actions.height + 8
            width: parent.width - 1.5 * x
            text: "Drag a preset to move it. Hold a tab to rename its bank."
            size: Theme.size(15, 12)
            weight: Font.Medium
            color: Theme.soft
            wrapMode: Text.Wrap
        }
        PushButton {
            id: done
            x: actions.x
            y: parent.height - height - Theme.size(14, 6)
            width: actions.width
            height: Theme.size(card.between(56, 68), 47)
            look: "next"
            text: "Done"
            textSize: Theme.size(20, 15)
            onClicked: Navigation.show(Navigation.Chain)
        }
    }
}
