import QtQuick
import Voxari

// Buttons of which one is chosen: tabs, beats in a bar, sounds.
//   texts          of the buttons
//   currentIndex   the answer to picked() comes back by the binding; below 0: none
//   picked(index)  comes for every tap, also on the chosen one
//   held(index)    a long press
//   raised         lies on a popover
//   buttonWidth    0: shares the width of the row
Row {
    id: root
    property var texts: []
    property int currentIndex: -1
    property bool raised: false
    property real buttonWidth: 0
    property int textSize: Theme.size(20, 15)
    signal picked(int index)
    signal held(int index)

    spacing: Theme.size(8, 6)
    height: Theme.size(62, 48)

    Repeater {
        model: root.texts
        PushButton {
            required property int index
            required property string modelData

            width: root.buttonWidth || (root.width - root.spacing * (root.texts.length - 1)) / root.texts.length
            height: root.height
            text: modelData
            textSize: root.textSize
            raised: root.raised
            on: index === root.currentIndex
            onClicked: root.picked(index)
            onPressAndHold: root.held(index)
        }
    }
}
