import QtQuick
import Voxari

// Shows what the looper has to say, on whichever screen the player is.
QtObject {
    id: root
    readonly property string work: Looper.files.work
    property var progress: null

    readonly property Connections looper: Connections {
        target: Looper
        function onFailed(reason) { Dialogs.alert("Failed", reason) }
    }
    readonly property Connections files: Connections {
        target: Looper.files
        function onFailed(reason) { Dialogs.alert("Failed", reason) }
        function onNoted(title, text) { text === "" ? Dialogs.note(title) : Dialogs.alert(title, text) }
        function onProgressed(fraction) { if (root.progress) root.progress.fraction = fraction }
        function onAsked(title, text, action) { Dialogs.confirm(title, text, action, () => Looper.files.confirm(), true) }
    }

    onWorkChanged: {
        if (progress) progress.close()
        progress = work === "" ? null : Dialogs.progress(work)
    }
}
