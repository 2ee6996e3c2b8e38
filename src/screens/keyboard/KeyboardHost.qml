import QtQuick
import Voxari

// Loads the keyboard on the screen when a finger first opens a text field. Lies in the main screen.
Loader {
    id: root

    TouchKeyboard {
        id: touch
        onWantedChanged: {
            // By its file: naming its type would load it with the window.
            if (wanted && !root.item) root.setSource("KeyboardPanel.qml", { touch })
            if (!wanted) return
            Qt.inputMethod.update(Qt.ImQueryAll)    // a new one missed that the field got the focus
            Qt.inputMethod.show()
        }
    }
}
