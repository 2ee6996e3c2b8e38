import QtQuick
import Voxari

IntroPage {
    title: "Double tap to change, drag to move"
    text: "A double tap on a tile offers every effect or amp that can take its place. "
        + "Drag it sideways to put it elsewhere in the chain."

    IntroChain {
        chosen: 1
        ways: [90, 270]
    }
}
