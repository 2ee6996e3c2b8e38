import QtQuick
import Voxari

// In the top bar while an accessory is connected: the way to its screen. It also opens the screens
// that the settings ask for.
PushButton {
    id: root

    function show(kind) {
        if (kind === "Midi") panel.setSource("MidiAssignments.qml")
        else panel.setSource("AccessoryPanel.qml", { kind })
    }

    visible: FootControl.offered !== ""
    width: Theme.touch
    height: Theme.size(48, 44)
    icon.name: "plug"
    Accessible.name: "Pedals"
    onClicked: show(FootControl.offered)

    Loader {
        id: panel
        onLoaded: item.open()
    }
    Connections {
        target: panel.item
        function onClosed() { panel.source = "" }
    }
    Connections {
        target: FootControl
        function onScreenWanted(kind) { root.show(kind) }
        function onUnitConnected() { Dialogs.note("Foot switch connected") }
    }
}
