import QtQuick
import Voxari

// The presets that were saved to "Downloaded". A tap plays one, and its button puts it into a slot.
CloudSheet {
    id: root

    HarvoCloudMyPresetsTableViewController { id: downloaded; shown: root.visible }
    BankPicker {
        id: picker
        placesToo: true
        bankTitle: "Select Preset Slot to Assign: (overwriting)"
        onPlacePicked: (slot, bank) => {
            const failure = downloaded.assignToBank(slot, bank)
            failure === "" ? Dialogs.note("Completed") : Dialogs.alert("Not saved", failure)
        }
    }
    ItemList {
        anchors.fill: parent
        visible: !downloaded.isEmpty
        list: downloaded.list
        actionText: "Save to…"
        onActed: (button) => {
            picker.anchorItem = button
            picker.open()
        }
    }
    CloudNotice {
        visible: downloaded.isEmpty
        icon: "import"
        title: "No downloaded presets"
        text: "Tap \"Save to…\" on a shared preset and choose \"Downloaded\". It is here then, also without a connection."
    }
}
