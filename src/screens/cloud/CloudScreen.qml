import QtQuick
import Voxari

// Presets that players share: the program's own screens, or the web console if the player chose it.
// Without a service it is always the former, which say so.
Loader {
    source: ConsoleChoice.isOn && CloudAccount.hasService ? "WebConsole.qml" : "CloudBrowser.qml"
    Component.onCompleted: if (ConsoleChoice.obstacle) Dialogs.alert("Cloud", ConsoleChoice.obstacle)
}
