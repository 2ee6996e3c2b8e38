import QtQuick
import Voxari

// Shows what the song player has to say, on whichever screen the player is.
QtObject {
    id: root
    readonly property bool isImporting: SongPlayer.loader.isImporting
    property var work: null

    readonly property Connections player: Connections {
        target: SongPlayer
        function onNoted(title, text) { Dialogs.show({ title, text, lifetime: text === "" ? 1400 : 3500 }) }
    }
    readonly property Connections loader: Connections {
        target: SongPlayer.loader
        function onFailed(title, reason) { Dialogs.alert(title, reason) }
    }

    onIsImportingChanged: {
        if (work) work.close()
        work = isImporting ? Dialogs.progress("Importing Song") : null
    }
}
