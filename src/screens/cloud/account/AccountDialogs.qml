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
        function onLogInWanted() {
            Dialogs.confirm("You have been logged out", "The service no longer accepts your log-in. You go on as a guest.", "Log In",
                            () => CloudAccount.logIn())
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
            root.overlay = !title ? null : Dialogs.show({ title, fraction: -1, buttons: [{ text: "Cancel" }] }, (index) => {
                root.overlay = null
                if (index === 0) CloudAccount.work.cancel()
            })
        }
    }
}
