import QtQuick
import Voxari

// A popover in the middle of the window, open for as long as it exists. A tap beside it doesn't
// close it: what was typed would be lost.
Popover {
    closePolicy: Popover.CloseOnEscape
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: parent ? Math.round((parent.height - height) / 2) : 0
    Component.onCompleted: Qt.callLater(open)      // at the start, there is no window yet
}
