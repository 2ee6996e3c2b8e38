import QtQuick
import Voxari

// Asks for another name for the bank of a tab. That of the factory keeps its own.
QtObject {
    function ask(tab) {
        if (tab > 0) Dialogs.prompt("Rename", Presets.tabs[tab], (name) => Presets.renameBank(tab, name), "Done")
    }
}
