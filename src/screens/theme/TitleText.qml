import QtQuick
import Voxari

// A name or a big figure in League Spartan Bold; scripts it lacks fall back to Inter.
//   size   height of the lettering in pixels; the colour and everything else as in Text
Text {
    property int size: Theme.mediumTitle

    color: Theme.text
    textFormat: Text.PlainText
    font.family: Theme.titleFont
    font.weight: Font.Bold
    font.pixelSize: size
    topPadding: Math.round(0.18 * size)    // it sits high in its line
    lineHeight: 0.96
}
