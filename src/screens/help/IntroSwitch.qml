import QtQuick
import Voxari

IntroPage {
    title: "Lift an effect to switch it off"
    text: "Drag a tile up, off the string, and down to hear it again. "
        + "A tap on a tile shows its knobs and its foot switch."

    IntroChain {
        lifted: 1
        chosen: 1
        ways: [0]
    }
}
