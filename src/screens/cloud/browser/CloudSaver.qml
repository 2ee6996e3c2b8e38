import QtQuick
import Voxari

// "Save to…": asks where a shared preset goes, and brings it there.
//   ask(button, presetId, isFromDetail)
BankPicker {
    id: root
    property string presetId
    property bool isFromDetail: false
    property var overlay: null

    function ask(button, presetId, isFromDetail) {
        root.anchorItem = button
        root.presetId = presetId
        root.isFromDetail = isFromDetail
        open()
    }
    function wait(title) { overlay = Dialogs.progress(title, () => download.cancel()) }

    placesToo: true
    otherChoice: "Downloaded"
    bankTitle: "Save to…"
    onOtherPicked: {
        download.savePreset(presetId)
        wait("Saving")
    }
    onPlacePicked: (slot, bank) => {
        download.assignToBank(presetId, slot, bank, isFromDetail)
        wait(isFromDetail ? "Loading" : "Downloading")
    }

    readonly property CloudDownload download: CloudDownload {
        onFinished: (isWritten) => {
            root.overlay?.close()
            root.overlay = null
            if (isWritten) Dialogs.note("Completed")
        }
    }
}
