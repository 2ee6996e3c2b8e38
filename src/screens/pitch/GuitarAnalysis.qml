import QtQuick
import QtQuick.Layouts
import Voxari

// Leads the player through the analysis: the level first, then fret by fret.
ColumnLayout {
    id: root
    required property GuitarGuide guide
    readonly property bool checks: guide.step === GuitarGuide.Checking

    spacing: Theme.gap2

    Item { Layout.fillHeight: true }
    BodyText {
        Layout.fillWidth: true
        text: root.guide.instruction
        size: Theme.size(24, 16)
        weight: Font.DemiBold
        wrapMode: Text.Wrap
    }
    // Three lamps for the level, or six for the plucks.
    RowLayout {
        Layout.fillHeight: false
        spacing: Theme.gap2
        Repeater {
            model: root.checks ? ["Too quiet", "Good", "Too loud"] : ["1", "2", "3", "4", "5", "6"]
            Rectangle {
                required property int index
                required property string modelData
                readonly property bool lit: root.checks ? root.guide.level === index + 1 : root.guide.plucks > index
                Layout.fillWidth: true
                Layout.preferredHeight: Theme.size(56, 34)
                radius: Theme.chipRadius
                color: lit ? Theme.light : Theme.riser
                BodyText {
                    anchors.centerIn: parent
                    text: parent.modelData
                    size: Theme.labelText
                    weight: Font.Bold
                    color: parent.lit ? Theme.ink : Theme.soft
                }
            }
        }
    }
    BodyText {
        Layout.fillWidth: true
        text: root.guide.hint
        size: Theme.labelText
        color: Theme.light
        wrapMode: Text.Wrap
    }
    Item { Layout.fillHeight: true }
    GridLayout {
        Layout.fillHeight: false
        columns: root.width < 480 ? 1 : 2
        columnSpacing: Theme.gap2
        rowSpacing: Theme.gap2
        BodyText {
            Layout.fillWidth: true
            text: root.guide.pickups[root.guide.pickup] + ", " + root.guide.progress
            size: Theme.smallText
            color: Theme.soft
            wrapMode: Text.Wrap
        }
        RowLayout {
            Layout.fillWidth: false
            spacing: Theme.gap2
            PushButton {
                visible: !root.checks
                Layout.preferredWidth: Theme.size(230, 170)
                Layout.preferredHeight: Theme.touch
                text: "Again from this fret"
                textSize: Theme.labelText
                onClicked: root.guide.repeatFret()
            }
            PushButton {
                objectName: "cancel"
                Layout.preferredWidth: Theme.size(130, 96)
                Layout.preferredHeight: Theme.touch
                text: "Cancel"
                textSize: Theme.labelText
                onClicked: root.guide.cancel()
            }
        }
    }
}
