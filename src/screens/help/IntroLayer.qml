import QtQuick
import Voxari

// Holds the pages of QKIntroView while they play and fade; costs nothing otherwise.
Loader {
    active: QKIntroView.playing || opacity > 0
    opacity: QKIntroView.playing ? 1 : 0
    focus: QKIntroView.playing
    source: Qt.resolvedUrl("IntroPages.qml")
    onLoaded: item.forceActiveFocus()

    Behavior on opacity { NumberAnimation { duration: 500 } }
}
