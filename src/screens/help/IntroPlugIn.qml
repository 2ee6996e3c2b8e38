import QtQuick
import Voxari

IntroPage {
    id: page
    title: "Plug in and play"
    text: "Guitar and headphones go into an audio interface, and Voxari finds it by itself. "
        + "Your sound runs along the string of light. Its loudness is set at the top right."

    OutputVolume {    // the guitar is heard already, so this is no picture
        parent: page
        anchors { right: parent.right; top: parent.top; margins: Theme.gap6 }
        value: SoundStatus.volume
        valueText: SoundStatus.volumeText
        level: SoundStatus.level
        onMoved: (value) => SoundStatus.setVolume(value)
    }
    IntroChain {}
}
