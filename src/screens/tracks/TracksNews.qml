import QtQuick
import Voxari

// Shows what the recorder has to say or to ask, on whichever screen the player is.
Connections {
    id: root
    property var progress: null

    target: Tracks.files

    function onChanged() {
        if (progress) progress.close()
        progress = Tracks.files.work === "" ? null : Dialogs.progress(Tracks.files.work)
    }
    function onProgressed(fraction) { if (progress) progress.fraction = fraction }
    function onNoted(title) { Dialogs.note(title) }
    function onTold(title, text) { Dialogs.alert(title, text) }
    function onNameWanted(offered) {
        Dialogs.prompt("Name of the project", offered, (name) => Tracks.files.saveAs(name), "Save As")
    }
    function onAsked(title, text, action) {
        const buttons = [{ text: "Cancel" }, { text: action, look: "rec" }]
        Dialogs.show({ title, text, buttons }, (index) => Tracks.files.answer(index === 1))
    }
}
