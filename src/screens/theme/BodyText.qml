import QtQuick
import Voxari

// A label or value in Inter.
//   size     height of the lettering in pixels
//   weight   Font.Medium to Font.Bold
Text {
    property int size: Theme.labelText
    property int weight: Font.DemiBold

    color: Theme.text
    textFormat: Text.PlainText
    font.family: Theme.bodyFont
    font.weight: weight
    font.pixelSize: size
}
