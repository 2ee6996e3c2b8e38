import QtQuick
import Voxari

IntroPage {
    title: "What's new"
    text: "Many more drives, tape and reverse echoes, springs, compressors, filters, octaves and "
        + "harmonies wait in the picker. Your presets are where you left them."

    IntroChain { chosen: 3 }
}
