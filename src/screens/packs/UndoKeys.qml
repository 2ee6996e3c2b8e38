import QtQuick
import Voxari

// The keys that take back what was turned on the panels of amps and pedals that players built.
Item {
    Shortcut {
        sequence: "Ctrl+Z"
        onActivated: Undo.undo()
    }
    Shortcut {
        sequence: "Ctrl+Shift+Z"
        onActivated: Undo.redo()
    }
    // What was turned before belongs to another sound.
    Connections {
        target: SoundFlow
        function onChainChanged() { Undo.forget() }
        function onPresetLoaded() { Undo.forget() }
    }
}
