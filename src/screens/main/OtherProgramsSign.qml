import QtQuick
import Voxari

// Names the programs that are wired to ours, while there are any. A tap says what they do.
PushButton {
    id: root

    visible: programs.names !== ""
    width: Theme.size(130, 88)
    height: Theme.size(48, 44)
    look: "on"
    text: shortened.elidedText
    textSize: Theme.tinyText
    onClicked: Dialogs.alert("Other programs", programs.description)

    OtherPrograms { id: programs }
    TextMetrics {
        id: shortened
        font { family: Theme.bodyFont; pixelSize: root.textSize; weight: Font.Bold }
        text: programs.names
        elide: Text.ElideRight
        elideWidth: root.width - 2 * Theme.gap3
    }
}
