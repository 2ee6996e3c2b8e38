import QtQuick
import Voxari

// The two lines below a control: its label and the text of its value. They keep clear of their
// neighbours', and shrink before they are cut.
//   textSize   of the label
//   live       false while its effect is off
Column {
    id: root
    property string label
    property string valueText
    property int textSize: Theme.size(16, 13)
    property bool live: true

    component Line: BodyText {
        x: 3
        width: parent.width - 2 * x
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: 12
        elide: Text.ElideRight
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }

    width: parent.width
    Line {
        height: Math.round(root.textSize * 1.47)
        text: root.label
        size: root.textSize
        color: root.live ? Theme.text : Theme.soft
    }
    Line {
        height: Math.round(root.textSize * 1.47)
        text: root.valueText
        size: Math.round(root.textSize * 1.22)
        weight: Font.Bold
        color: root.live ? Theme.light : Theme.soft
    }
}
