import QtQuick
import Voxari

// Chooses a MIDI controller number, from all or by hearing it.
//   picked(cc)
Popover {
    id: root
    property bool isLearning: false
    signal picked(int cc)

    function choose(cc) {
        close()
        picked(cc)
    }

    title: "Choose Control Source"
    full: true
    padding: Theme.margin
    onAboutToHide: isLearning = false
    onIsLearningChanged: FootControl.learn(isLearning)
    Component.onDestruction: FootControl.learn(false)

    Connections {
        target: FootControl
        enabled: root.isLearning
        function onControlHeard(cc) {
            root.choose(cc)
            Dialogs.note("CC " + cc + " detected")
        }
    }

    AppSetting { id: channel; key: "Midi.channelSetting" }

    contentItem: Item {
        PushButton {
            id: learn
            width: parent.width
            look: root.isLearning ? "on" : "next"
            text: root.isLearning ? "Waiting for MIDI CC ..." : "MIDI Learn"
            onClicked: root.isLearning = true
        }
        BodyText {
            id: heading
            readonly property string heard: channel.value == 16 ? "" : " on channel " + (Number(channel.value) + 1)
            y: learn.height + Theme.gap3
            text: "Choose CC Number" + (root.isLearning ? ". Only control changes" + heard + " can be learned." : "")
            size: Theme.smallText
            color: Theme.soft
        }
        Item {    // with room for the frame of the focus
            anchors { fill: parent; margins: -Theme.cardGap; topMargin: heading.y + heading.height + Theme.gap2 - Theme.cardGap }
            clip: true

            GridView {
                id: numbers
                anchors { fill: parent; margins: Theme.cardGap }
                boundsBehavior: Flickable.StopAtBounds
                keyNavigationEnabled: false
                cellWidth: Math.floor(width / 8)
                cellHeight: Theme.size(72, 54)
                model: 128
                delegate: PushButton {
                    required property int index
                    width: numbers.cellWidth - Theme.gap2
                    height: numbers.cellHeight - Theme.gap2
                    text: "CC " + index
                    onClicked: root.choose(index)
                    onVisualFocusChanged: if (visualFocus) numbers.positionViewAtIndex(index, GridView.Contain)
                }
            }
        }
    }
}
