import QtQuick
import Voxari

// Asks and tells what there is about the drive, a backup and a restore.
Connections {
    // By its file: naming its type would load it with the window.
    readonly property url form: Qt.resolvedUrl("DriveForm.qml")
    property var overlay: null

    function onWorkChanged() {
        if (overlay && Backup.work !== "") {
            overlay.title = Backup.work
        } else if (overlay) {
            overlay.close()
            overlay = null
        } else if (Backup.work !== "") {
            overlay = Dialogs.progress(Backup.work, () => Backup.cancel())
        }
    }
    function onFractionChanged() { if (overlay) overlay.fraction = Backup.fraction }
    function onAccountAsked(address, user, isLinked) {
        Qt.createComponent(form).createObject(Dialogs.host, { address, user, isLinked }).open()
    }
    function onConfirmAsked(title, text, action) {
        const buttons = [{ text: "Cancel" }, { text: action, look: "rec" }]
        Dialogs.show({ title, text, buttons }, (index) => index === 1 ? Backup.proceed() : Backup.cancel())
    }
    function onSucceeded(title) { Dialogs.note(title) }
    function onFailed(title, reason) { Dialogs.alert(title, reason) }
    function onLinkLost() {
        Dialogs.confirm("Relink the drive", "The link is lost or expired: the drive no longer takes your password.",
                        "Relink", () => Backup.askToLink())
    }

    target: Backup
}
