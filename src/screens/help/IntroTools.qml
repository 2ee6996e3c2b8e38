import QtQuick
import Voxari

IntroPage {
    title: "In tune and in time"
    text: "The tuner waits in the rail at the left, beside song player, looper and tracks. "
        + "The metronome hangs in the top bar: tap its tempo to set it."

    MetronomeChip {
        anchors { horizontalCenter: parent.horizontalCenter; top: parent.top }
    }
    TunerScale {
        anchors.bottom: parent.bottom
        width: parent.width
        height: Theme.size(130, 92)
        glow: 1
    }
}
