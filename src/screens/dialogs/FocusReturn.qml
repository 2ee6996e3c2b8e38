import QtQuick
import Voxari

// Gives the keyboard back to where it was before a popup opened. The toolkit leaves it nowhere.
//   within      any item of the window
//   remember()  before the popup shows
//   giveBack()  once it has closed
QtObject {
    property Item within
    property Item before
    readonly property bool byKeys: InputUse.byKeys

    function focused() { return within?.Window.activeFocusItem ?? null }
    function remember() { before = focused() }
    function giveBack() {
        const now = focused()      // another popup may have it by now
        if (!byKeys || !before?.visible || (now?.parent && now !== before)) return
        InputUse.steer(before)
    }
}
