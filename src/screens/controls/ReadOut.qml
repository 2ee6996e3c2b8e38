import QtQuick
import Voxari

// A value that is shown but not turned, in line with the knobs beside it.
//   label, valueText, diameter, textSize, live   as with a knob
Item {
    id: root
    property string label
    property string valueText
    property real diameter: Theme.size(92, 58)
    property int textSize: Theme.size(16, 13)
    property bool live: true

    Accessible.role: Accessible.StaticText
    Accessible.name: label + " " + valueText

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        y: (root.diameter - height) / 2
        width: Math.min(parent.width - 4, 150)
        height: Theme.size(44, 36)
        radius: Theme.chipRadius
        color: "#120F15"

        BodyText {
            anchors { fill: parent; leftMargin: 4; rightMargin: 4 }
            text: root.valueText
            size: Math.round(root.textSize * 1.22)
            weight: Font.Bold
            color: root.live ? Theme.light : Theme.soft
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }
    Caption { y: root.diameter; label: root.label; textSize: root.textSize; live: root.live }
}
