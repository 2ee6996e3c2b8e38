import QtQuick
import Voxari

// Asks and tells what there is about amps and pedals that come, go to Olvex, or are deleted.
Connections {
    function onReplaceAsked(name) {
        const text = "The one that comes in can take its place, or stand beside it."
        const buttons = [{ text: "Replace", look: "danger" }, { text: "Keep both" }, { text: "Cancel", look: "quiet" }]
        Dialogs.show({ title: "You have \"" + name + "\" already", text, buttons, stacked: true }, (index) => {
            if (index === 0) Packs.replace()
            else if (index === 1) Packs.keepBoth()
            else Packs.cancelImport()
        })
    }
    function onDeleteAsked(id, title, text) {
        Dialogs.confirm(title, text, "Delete", () => Packs.deletePack(id), true).ofEffect = true
    }
    function onTroubleFound(title, text) {
        Dialogs.show({ title, text, buttons: [{ text: "Got it", look: "next" }] })
    }
    function onFailed(title, text, action, page) {
        if (page.toString() === "") Dialogs.alert(title, text)
        else Dialogs.confirm(title, text, action, () => Qt.openUrlExternally(page))
    }

    target: Packs
}
