import QtQuick
import Voxari

// One track: its name, pan, the buttons to arm, mute and solo it, its fader and its meters.
//   strip   a TrackStrip
//   menuWanted(button)   its name was tapped
Rectangle {
    id: root
    required property var strip
    readonly property bool isPale: strip.isSilenced || !(strip.hasSound || strip.isArmed)
    readonly property real inset: Theme.size(width < 125 ? 3 : 7, 1)
    // Of the buttons, and of the knob above them.
    readonly property real side: Math.max(44, Math.round(Math.min(0.42 * width, 0.115 * height)))
    readonly property real gap: Theme.size(8, 4)
    signal menuWanted(Item button)

    radius: Theme.tileRadius
    color: strip.isArmed ? "#351818" : Theme.floor

    component Key: PushButton {
        width: root.side
        height: Math.max(root.side, Theme.touch)
        radius: Theme.size(14, 11)
        textSize: Theme.size(22, 17)
    }

    PushButton {
        id: name
        objectName: "name" + root.strip.track
        x: root.inset
        y: root.inset
        width: root.width - 2 * root.inset
        height: Math.max(Theme.touch, root.side - 2)
        radius: Theme.size(12, 11)
        Accessible.name: root.strip.title
        onClicked: if (!Tracks.isRunning) root.menuWanted(name)

        Column {
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.gap1

            NameText {
                width: parent.width
                room: name.height - (loss.visible ? loss.height : 0)
                text: root.strip.title
                largest: Math.round(Theme.size(17, 15) * Theme.growth)
                color: root.strip.hasSound || root.strip.isArmed ? Theme.text : Theme.faint
                horizontalAlignment: Text.AlignHCenter
            }
            BodyText {
                id: loss
                visible: root.strip.lacksSound
                width: parent.width
                text: "Sound missing"
                size: Theme.tinyText
                color: Theme.warn
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    Knob {
        id: pan
        anchors { left: name.left; top: name.bottom; topMargin: Theme.size(12, 6) }
        width: root.side
        height: Math.max(root.side, Theme.touch)
        diameter: root.side
        captioned: false
        touchedLabel: root.strip.title + " pan"
        valueText: root.strip.panText
        value: root.strip.pan
        defaultValue: 0.5
        centred: true
        live: !root.isPale
        capColor: Theme.riser
        onMoved: (value) => root.strip.setPan(value)
    }
    BodyText {
        anchors { left: pan.right; leftMargin: Theme.cardGap }
        y: pan.y + (pan.diameter - height) / 2
        text: root.strip.panText
        size: Theme.labelText
        weight: Font.Bold
        color: Theme.soft
    }
    Column {
        id: keys
        anchors { left: name.left; top: pan.bottom; topMargin: Theme.size(16, 4) }
        spacing: root.gap

        Key {
            objectName: "arm" + root.strip.track
            text: "R"
            look: root.strip.isArmed ? "rec" : "plain"
            Accessible.name: root.strip.title + " record"
            onClicked: Tracks.toggleArm(root.strip.track)
        }
        Key { text: "M"; on: root.strip.isMuted; Accessible.name: root.strip.title + " mute"; onClicked: root.strip.toggleMute() }
        Key { text: "S"; on: root.strip.isSoloed; Accessible.name: root.strip.title + " solo"; onClicked: root.strip.toggleSolo() }
    }
    BodyText {
        anchors { horizontalCenter: keys.horizontalCenter; bottom: fader.bottom; bottomMargin: Theme.gap1 }
        text: root.strip.shortFaderText
        size: Theme.size(17, 13)
        weight: Font.Bold
        color: Theme.soft
    }
    LevelBars {
        id: meters
        anchors { right: name.right; rightMargin: Theme.size(1, 3); top: fader.top; bottom: fader.bottom }
        barWidth: root.width < 125 ? 4 : 7
        leftLevel: root.strip.leftLevel
        rightLevel: root.strip.rightLevel
        color: root.strip.isArmed ? Theme.rec : Theme.good
        opacity: root.isPale ? 0.4 : 1
    }
    Fader {
        id: fader
        objectName: "fader" + root.strip.track
        anchors { left: keys.right; right: parent.right; top: keys.top; bottom: parent.bottom; bottomMargin: Theme.size(18, 8) }
        rightPadding: root.width - meters.x - Theme.gap1
        handleSize: Math.min(48, availableWidth - 4)
        label: root.strip.title
        valueText: root.strip.faderText
        value: root.strip.fader
        defaultValue: root.strip.unityPosition
        mark: root.strip.unityPosition
        color: root.strip.isArmed ? Theme.rec : root.isPale ? Theme.faint : Theme.light
        groundColor: root.color
        onMoved: (value) => root.strip.setFader(value)
    }
}
