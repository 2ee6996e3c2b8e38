import QtQuick
import Voxari

// Shows what the account asks for, over any screen. Lies in the main screen.
Item {
    id: root
    property var overlay: null

    // By their files: naming their types would load them with the window.
    Loader { source: CloudAccount.isWelcoming && !CloudAccount.form ? "WelcomeView.qml" : "" }
    Loader { source: CloudAccount.form ? "AccountForm.qml" : "" }
    Loader { id: picture }

    Connections {
        target: CloudAccount
        function onAlert(title, text) { Dialogs.alert(title, text) }
        function onPlainOffered(text) { Dialogs.confirm("Cloud", text, "Use http://", () => CloudAccount.usePlainAddress()) }
        function onSettingsWanted() { Navigation.showSettings("Account") }
        function onLogOutWanted() {
            Dialogs.confirm("Log Out", "Are you sure you want to log out?", "Yes", () => CloudAccount.logOut())
        }
        function onLogInWanted(isSending) {
            const text = "The service no longer accepts your log-in. "
                       + (isSending ? "What you wanted to send was not sent. Log in to send it now." : "You go on as a guest.")
            Dialogs.show({ title: "You have been logged out", text, buttons: [{ text: "Cancel" }, { text: "Log In", look: "next" }] },
                         (index) => index === 1 ? CloudAccount.logIn() : CloudAccount.stayGuest())
        }
        function onPictureWanted() {
            picture.source = "PictureChooser.qml"
            picture.item?.ask()
        }
    }
    Connections {
        target: CloudAccount.work
        function onNoted(text) { Dialogs.note(text) }
        function onChanged() {
            const title = CloudAccount.work.title
            root.overlay?.close()
            root.overlay = title ? Dialogs.progress(title, () => CloudAccount.work.cancel()) : null
        }
    }
}
