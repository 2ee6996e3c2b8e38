import QtQuick
import Voxari

// The song as a string: where it is being heard, the flags that hold its loop, and both times.
Item {
    id: root
    readonly property real flagHeight: Theme.size(34, 24)
    readonly property real fromX: xOf(Math.max(SongPlayer.loopFrom, 0))
    readonly property real toX: xOf(SongPlayer.loopTo < 0 ? 1 : SongPlayer.loopTo)
    // The flags point at each other, unless one would hide the other.
    readonly property bool isTurned: SongPlayer.loopFrom >= 0 && SongPlayer.loopTo >= 0
        && (toX >= fromX) === (Math.abs(toX - fromX) < 2.8 * flagHeight)

    function xOf(place) { return Math.round(place * (width - slider.handleSize) + slider.handleSize / 2) }

    component Flag: Rectangle {
        property string text
        property bool pointsLeft: false

        y: slider.y
        width: 4
        height: slider.height
        radius: 2
        color: SongPlayer.isLooping ? Theme.light : Theme.soft

        TitleText {    // no filled tab: that would look like a handle
            x: parent.pointsLeft ? parent.width - width : 0
            y: -root.flagHeight
            height: root.flagHeight
            text: parent.text
            color: parent.color
            verticalAlignment: Text.AlignVCenter
        }
    }

    Rectangle {
        visible: SongPlayer.isLooping
        x: Math.min(root.fromX, root.toX)
        y: slider.y
        width: Math.abs(root.toX - root.fromX)
        height: slider.height
        radius: Theme.chipRadius
        color: Theme.riser
    }
    Flag {
        visible: SongPlayer.loopFrom >= 0
        x: root.fromX - width / 2
        text: "A"
        pointsLeft: root.isTurned
    }
    Flag {
        visible: SongPlayer.loopTo >= 0
        x: root.toX - width / 2
        text: "B"
        pointsLeft: !root.isTurned
    }
    LevelSlider {
        id: slider
        objectName: "position"
        anchors { fill: parent; topMargin: root.flagHeight + 2; bottomMargin: played.height + Theme.gap1 }
        handleSize: Theme.size(58, 42)
        value: root.visible ? SongPlayer.position : 0
        runs: true
        label: "Position"
        valueText: played.text
        onMoved: (value) => SongPlayer.seek(value)
    }
    BodyText {
        id: played
        anchors.bottom: parent.bottom
        text: SongPlayer.playTime
        size: Theme.valueText
        weight: Font.Bold
        opacity: slider.opacity
    }
    BodyText {
        anchors { right: parent.right; bottom: parent.bottom }
        text: SongPlayer.restTime
        size: Theme.valueText
        weight: Font.Bold
        color: Theme.soft
        opacity: slider.opacity
    }
}
