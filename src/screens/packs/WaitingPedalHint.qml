import QtQuick
import QtQuick.Layouts
import Voxari

// Asks which effect an imported pedal shall replace.
Rectangle {
    visible: Packs.waitingPedal !== ""
    height: cancel.height + 2 * Theme.gap3
    radius: Theme.buttonRadius
    color: Theme.riser
    border { color: Theme.light; width: 2 }

    FingerArea { anchors.fill: parent }      // what lies below isn't touched
    RowLayout {
        anchors { fill: parent; leftMargin: Theme.gap5; rightMargin: Theme.gap3 }
        spacing: Theme.gap4

        BodyText {
            Layout.fillWidth: true
            text: "Tap the effect that \"" + Packs.waitingPedal + "\" shall replace"
            textFormat: Text.PlainText
            size: Theme.largeText
            color: Theme.light
            elide: Text.ElideMiddle
        }
        PushButton {
            id: cancel
            raised: true
            text: "Cancel"
            onClicked: Packs.cancelWaitingPedal()
        }
    }
}
