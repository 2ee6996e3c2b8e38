import QtQuick
import QtQuick.Layouts
import Voxari

// Play, Loop, and the two flags of the loop. What must be in time acts when it is pressed.
RowLayout {
    id: root
    spacing: Theme.size(14, 8)

    component Key: PushButton {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: 248
        radius: Theme.panelRadius
        textSize: Theme.largeText
        iconSize: Math.round(0.3 * root.height)
        stacked: true
    }
    component FlagKey: Key {
        id: key
        property string letter

        contentItem: Item {
            Column {
                anchors.centerIn: parent
                TitleText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: key.letter
                    size: Math.round(0.37 * root.height)
                    color: key.lettering
                }
                BodyText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: key.text
                    size: key.textSize
                    color: key.on ? key.lettering : Theme.soft
                }
            }
        }
    }

    Key {
        objectName: "play"
        Layout.preferredWidth: 340
        look: SongPlayer.isPlaying ? "live" : SongPlayer.hasSong ? "next" : "plain"
        icon.name: SongPlayer.isPlaying ? "pause" : "play"
        iconSize: Math.round(0.48 * root.height)
        Accessible.name: SongPlayer.isPlaying ? "Pause" : "Play"
        inTime: true
        onPressed: SongPlayer.playOrStop()
    }
    Key {
        objectName: "loop"
        on: SongPlayer.isLooping
        icon.name: "looper"
        text: "Loop"
        onClicked: SongPlayer.toggleLoop()
    }
    FlagKey {
        objectName: "from"
        on: SongPlayer.loopFrom >= 0
        letter: "A"
        text: on ? "from " + SongPlayer.loopFromTime : "from here"
        inTime: true
        onPressed: SongPlayer.toggleLoopFrom()
    }
    FlagKey {
        objectName: "to"
        on: SongPlayer.loopTo >= 0
        letter: "B"
        text: on ? "to " + SongPlayer.loopToTime : "to here"
        inTime: true
        onPressed: SongPlayer.toggleLoopTo()
    }
}
