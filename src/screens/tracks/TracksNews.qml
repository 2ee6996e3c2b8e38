import QtQuick
import Voxari

// Shows what the recorder has to say or to ask, on whichever screen the player is. Work that began
// with the program is in nobody's way until the player comes to the tracks.
QtObject {
    id: root
    readonly property string work: Tracks.files.work
    readonly property bool isThere: Dialogs.host !== null && Navigation.current === Navigation.Tracks
    property var progress: null

    readonly property Connections files: Connections {
        target: Tracks.files
        function onProgressed(fraction) { if (root.progress) root.progress.fraction = fraction }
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

    function showWork() {
        if (work === "") {
            if (progress) progress.close()
            progress = null
        } else if (isThere && !progress) {
            progress = Dialogs.progress(work)
        }
    }
    onWorkChanged: showWork()
    onIsThereChanged: Qt.callLater(showWork)    // a window comes after its items
}
