import QtQuick
import Voxari

// A face for what is no effect and has no picture, such as a song: colour and wave follow from its name.
Face {
    property string name
    readonly property int hash: Array.from(name).reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 1000003, 7)

    key: name
    category: ["NG", "FILT", "STOMP", "MOD", "DLY", "RVB"][hash % 6]
    figure: ["plate", "chorus", "phaser", "spring", "rotary", "flanger", "tremolo"][hash % 7]
    stringY: 0.49 * height
    amplitude: 0.24 * height
}
