import QtQuick
import Voxari

IntroPage {
    title: "Plug in and play"
    text: "Guitar and headphones go into an audio interface, and Voxari finds it by itself. "
        + "Your sound runs along the string of light. Its loudness is set at the top right."

    OutputVolume {
        anchors { right: parent.right; top: parent.top }
        value: 0.7
        level: 0.6
    }
    IntroChain {}
}
