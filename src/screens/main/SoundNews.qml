import QtQuick
import Voxari

// Tells the player in words what is wrong with the sound.
//   sign     the same in two words, "" when all is well
//   tell()   the words again
QtObject {
    id: root
    readonly property string sign: SoundStatus.trouble !== "" ? "No sound" : SoundStatus.isInputMuted ? "Input muted" : ""
    property var dialog: null
    readonly property Connections follow: Connections {
        target: SoundStatus
        function onTroubleChanged() {
            if (root.dialog) root.dialog.close()    // over, or another reason
            if (SoundStatus.trouble !== "") root.tell()
        }
        function onNews(text) { root.show("Sound", text) }
    }

    function tell() {
        if (SoundStatus.trouble !== "") {
            dialog = show("Audio Session Failure", SoundStatus.trouble + "\n\nThe sound starts by itself as soon as it can.")
        } else {
            show("Input muted", "The built-in microphone would hear the speaker and howl. Plug in headphones or an audio interface.")
        }
    }
    function show(title, text) {
        return Dialogs.show({ title, text, buttons: [{ text: "Got it", look: "next" }] }, () => root.dialog = null)
    }
}
