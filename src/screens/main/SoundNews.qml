import QtQuick
import Voxari

// Tells the player in words what is wrong with the sound.
QtObject {
    id: root
    property var dialog: null
    property bool isSilent: false
    readonly property Connections follow: Connections {
        target: SoundStatus
        function onTroubleChanged() {
            const isNews = !root.isSilent    // once read, the sign is enough
            root.isSilent = SoundStatus.trouble !== ""
            if (root.dialog) {
                if (root.isSilent) root.dialog.text = root.whySilent()
                else root.dialog.close()
            } else if (root.isSilent && isNews && Navigation.current !== Navigation.Live) {
                root.tell()    // the stage says it in its head, and keeps its buttons free
            }
        }
        function onAsked() { root.tell() }
    }
    readonly property Connections presets: Connections {
        target: SoundFlow
        // What the top bar told of the last sound, or of an effect, is true no longer.
        function onPresetLoaded() { Touched.show("", "") }
        function onFxGone() { Touched.show("", "") }
    }

    function whySilent() {
        const advice = SoundStatus.hasInput() ? "" : "Plug in an audio interface, and your guitar into it.\n\n"
        return advice + SoundStatus.trouble + "\n\nThe sound starts by itself as soon as it can."
    }
    function tell() {
        const refusal = SoundStatus.whyNoInterface()
        const hope = refusal + " Voxari plays through it as soon as it can."
        if (SoundStatus.trouble !== "") {
            dialog = show("Audio Session Failure", whySilent())
        } else if (SoundStatus.sign === "Muted") {
            Dialogs.confirm("Muted", "The output was muted in Live.", "Unmute", () => SoundStatus.muted = false)
        } else if (SoundStatus.unwiredReason !== "") {
            show(SoundStatus.sign, SoundStatus.unwiredReason + " Plug in an audio interface, or wire Voxari's ports in the sound server's patchbay.")
        } else if (SoundStatus.sign === "Wrong card") {
            const kept = SoundStatus.deviceToKeep()
            show(SoundStatus.sign, kept === "" ? hope : hope + ` To stay with ${kept}, choose it in Settings, Sound.`)
        } else {
            const advice = refusal === "" ? "Plug in headphones or an audio interface."
                                          : "\n\n" + hope
            Dialogs.confirm("Input muted", "The built-in microphone would hear the speaker and howl. " + advice
                            + "\n\nIf your guitar is plugged in here, turn the volume down, then play anyway. Voxari remembers it for this sound card, until you mute it again in Settings, Sound.",
                            "Play anyway", () => SoundStatus.playAnyway())
        }
    }
    function show(title, text) {
        return Dialogs.show({ title, text, buttons: [{ text: "Got it", look: "next" }] }, () => root.dialog = null)
    }
}
