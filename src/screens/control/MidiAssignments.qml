import QtQuick
import Voxari

// Which controller number fires what.
Popover {
    id: root
    // What the number that is being chosen is for: a row, or else a new assignment.
    property int editing: -1
    property string adding

    // The row may come anywhere in the list, which begins anew at its top.
    function assign(cc) {
        if (editing < 0) FootControl.addAssignment(adding, cc)
        else FootControl.moveAssignment(editing, cc)
        const row = FootControl.assignments.findIndex((one) => one.cc === cc)
        Qt.callLater(() => rows.positionViewAtIndex(row, ListView.Contain))
    }

    title: "MIDI Assignments"
    full: true
    padding: Theme.margin

    AppSetting { id: midiOn; key: "Midi.Enabled" }
    EventPicker {
        id: picker
        hideNone: true
        onPicked: (descriptor) => {
            root.editing = -1
            root.adding = descriptor
            chooser.open()
        }
    }
    ControlNumberChooser {
        id: chooser
        onPicked: (cc) => root.assign(cc)
    }

    contentItem: ListView {
        id: rows
        clip: true
        spacing: Theme.gap1
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false
        model: FootControl.assignments
        header: Column {
            spacing: Theme.gap3
            bottomPadding: Theme.gap3
            onHeightChanged: Qt.callLater(rows.positionViewAtBeginning)    // a header grows upwards

            PushButton {
                visible: !midiOn.value
                width: rows.width
                look: "next"
                text: "MIDI control is off, so nothing here fires. Switch it on"
                onClicked: midiOn.value = true
            }
            BodyText {
                width: rows.width
                wrapMode: Text.Wrap
                text: "Program changes load the slots of the bank. Switches may be momentary or latching."
                size: Theme.smallText
                color: Theme.soft
            }
            PushButton {
                width: rows.width
                icon.name: "plus"
                text: "Add New Control Assignment..."
                onClicked: picker.ask(["toggle", "action", "float"], "")
            }
            BodyText { text: "Assigned Controls"; size: Theme.smallText; color: Theme.soft }
        }
        delegate: Row {
            id: row
            required property int index
            required property var modelData
            spacing: Theme.gap2

            EventRow {
                width: rows.width - remove.width - row.spacing
                node: ({ title: row.modelData.title, detail: "CC " + row.modelData.cc, icon: "plug" })
                mark: "right"
                onClicked: {
                    root.editing = row.index
                    chooser.open()
                }
                onVisualFocusChanged: if (visualFocus) rows.positionViewAtIndex(row.index, ListView.Contain)
            }
            PushButton {
                id: remove
                height: Theme.size(72, 54)
                look: "danger"
                text: "Remove"
                onClicked: FootControl.removeAssignment(row.index)
            }
        }
    }
}
