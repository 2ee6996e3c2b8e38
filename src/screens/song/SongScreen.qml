import QtQuick
import QtQuick.Layouts
import Voxari

// A song to play along with: slower or faster, higher or lower, in a loop.
Item {
    id: root

    onVisibleChanged: picker.close()

    ColumnLayout {
        anchors { fill: parent; margins: Theme.size(30, 12) }
        spacing: Math.round(root.height * Theme.size(0.045, 0.02))

        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            NameFace {
                id: face
                width: height
                height: Math.min(parent.height, 0.28 * parent.width)
                name: SongPlayer.loader.name
                on: SongPlayer.hasSong
                radius: Theme.panelRadius
                lip: Theme.panelLip
                stringWidth: Theme.size(3, 2.4)
            }
            Column {
                id: names
                anchors { left: face.right; leftMargin: Theme.gap6; right: load.left; rightMargin: Theme.gap4 }

                NameText {
                    width: parent.width
                    height: load.height
                    room: height - 3    // lines are rounded
                    text: SongPlayer.hasSong ? SongPlayer.loader.name : "(No File Loaded)"
                    color: SongPlayer.hasSong ? Theme.text : Theme.soft
                    largest: Theme.panelTitle
                    verticalAlignment: Text.AlignVCenter
                }
                BodyText {
                    width: parent.width
                    height: 1.4 * size
                    text: SongPlayer.loader.origin
                    weight: Font.Medium
                    color: Theme.soft
                }
            }
            PushButton {
                id: load
                objectName: "load"
                anchors.right: parent.right
                look: SongPlayer.hasSong ? "plain" : "next"
                icon.name: "folder"
                text: "Load a song"
                textSize: Theme.labelText
                onClicked: picker.open()
            }
            Row {
                id: knobs
                readonly property real diameter: Math.floor(Math.min(Theme.size(220, 120), (parent.width - names.x) / 4.8,
                                                                     parent.height - names.height - Theme.size(84, 60)))
                anchors { left: names.left; bottom: parent.bottom }

                Repeater {
                    model: [SongPlayer.speed, SongPlayer.pitch, SongPlayer.volume]
                    Knob {
                        required property var modelData
                        width: 1.6 * diameter
                        diameter: Math.max(Theme.size(62, 55), knobs.diameter)
                        label: modelData.label
                        value: modelData.value
                        valueText: modelData.text
                        defaultValue: 0.5
                        centred: modelData === SongPlayer.pitch
                        capColor: Theme.riser
                        onPressedChanged: modelData.hold(pressed)
                        onMoved: (value) => modelData.turnTo(value)
                    }
                }
            }
        }
        SongPosition {
            Layout.fillWidth: true
            Layout.preferredHeight: Math.round(Math.max(Theme.size(134, 104), 0.2 * root.height))
            enabled: SongPlayer.hasSong
        }
        SongTransport {
            Layout.fillHeight: false
            Layout.preferredHeight: Math.round(Math.min(0.2 * root.height, 0.3 * root.height - Theme.size(70, 46)))
            enabled: SongPlayer.hasSong
        }
    }
    SongPicker {
        id: picker
        anchorItem: load
        onPicked: (song) => { if (SongPlayer.loader.takePicked(song)) close() }
    }
}
