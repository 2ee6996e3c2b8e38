import QtQuick
import Voxari

// Asks for another name for the bank of a tab. That of the factory keeps its own.
QtObject {
    function ask(tab) { if (tab > 0) askAgain(tab, Presets.tabs[tab], "Rename") }
    // With what was typed, and why that couldn't be.
    function askAgain(tab, typed, title, text) {
        Dialogs.prompt(title, typed, (name) => Presets.renameBank(tab, name), "Done", text)
    }
}
