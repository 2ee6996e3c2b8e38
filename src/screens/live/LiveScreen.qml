import QtQuick
import Voxari

// The stage: ten large buttons, the preset, tempo, mute, tuner and volume. All act at the press.
// Holding a button for long assigns it; what its press did stays, as a second change of the sound
// would be a surprise in the middle of a song.
Rectangle {
    id: root
    readonly property real gap: Theme.size(14, 8)
    readonly property real bar: Theme.size(92, 56) * Theme.growth
    readonly property real corner: Theme.size(24, 16)
    property int assigning: 0
    // The letters mean the presets of a page. Where the one that sounds doesn't tell which, the head does.
    readonly property bool isElsewhere: Math.floor(Presets.sounding / 4) !== Presets.page

    color: "#050406"
    onVisibleChanged: picker.close()

    LiveViewController { id: live }
    AccessoryView { id: buttons; kind: "LiveView" }
    EventPicker {
        id: picker
        withStageButtons: false
        onPicked: (descriptor) => buttons.assign(root.assigning, descriptor)
    }

    Item {
        id: head
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.margin }
        height: root.bar

        PushButton {
            width: root.bar
            height: root.bar
            radius: root.corner
            icon.name: "close"
            iconSize: 0.46 * root.bar
            Accessible.name: "Close"
            onClicked: Navigation.back()
        }
        TitleText {
            id: slot
            x: 1.26 * root.bar
            height: root.bar
            verticalAlignment: Text.AlignVCenter
            text: root.isElsewhere ? "Page " + (Presets.page + 1) : CurrentPreset.slot
            size: root.bar
            color: Theme.light
        }
        TitleText {
            id: name
            x: slot.x + slot.width + 0.3 * root.bar
            width: tempo.x - x - root.gap
            height: words.visible ? words.y : root.bar
            verticalAlignment: Text.AlignVCenter
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: root.bar / 2
            maximumLineCount: 1
            elide: Text.ElideRight
            text: root.isElsewhere && Presets.sounding >= 0 ? CurrentPreset.slot + " " + CurrentPreset.name : CurrentPreset.name
            size: height
            color: root.isElsewhere ? Theme.soft : Theme.text
        }
        Row {
            id: words
            readonly property real size: Theme.size(24, 16) * Theme.growth
            visible: sign.text !== "" || News.line !== ""
            x: name.x
            y: Theme.size(0.55, 0.46) * root.bar    // room for two small lines
            height: root.bar - y
            spacing: root.gap

            BodyText {
                id: sign
                visible: text !== ""
                width: Math.min(implicitWidth, News.line ? 0.5 * name.width : name.width)
                height: words.height
                verticalAlignment: Text.AlignVCenter
                elide: Text.ElideRight
                text: [SoundStatus.sign, programs.names].filter((word) => word !== "").join(", ")
                size: words.size
                weight: Font.Bold
                color: Theme.warn

                OtherPrograms { id: programs }
                TapHandler {
                    onTapped: SoundStatus.sign ? SoundStatus.asked() : Dialogs.alert("Other programs", programs.description)
                }
            }
            NewsLine {
                width: name.width - (sign.text ? sign.width + root.gap : 0)
                height: words.height
                size: words.size
            }
        }
        PushButton {
            id: tempo
            anchors.right: parent.right
            width: 3.26 * root.bar
            height: root.bar
            radius: root.corner
            Accessible.name: "Tap tempo"
            inTime: true
            onPressed: Metronome.tap()

            TitleText {
                x: 0.25 * root.bar
                anchors.verticalCenter: parent.verticalCenter
                text: Math.round(Metronome.tempo)
                size: 0.68 * root.bar
                color: Theme.light
            }
            BodyText {
                anchors { right: parent.right; rightMargin: 0.24 * root.bar; verticalCenter: parent.verticalCenter }
                text: "Tap tempo"
                size: Theme.size(21, 14)
            }
        }
    }
    Grid {
        id: grid
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; margins: Theme.margin }
        columns: 5
        spacing: root.gap

        Repeater {
            model: buttons.count

            StageButton {
                required property int index
                visible: index < grid.columns || !live.tuning
                width: (grid.width - 4 * root.gap) / 5
                height: (grid.height - root.gap) / 2
                control: buttons.controls[index]
                onPressed: live.liveButtonClicked(index)
                onHeldLong: {
                    root.assigning = index
                    picker.ask(["toggle", "action"], control.descriptor)
                }
            }
        }
    }
    StageTuner {
        anchors { left: grid.left; right: grid.right; bottom: grid.bottom }
        height: (grid.height - root.gap) / 2
        visible: live.tuning
    }
    Row {
        id: foot
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.margin }
        height: Math.round(1.08 * root.bar)
        spacing: root.gap

        component Key: PushButton {
            width: 2.4 * root.bar
            height: foot.height
            radius: root.corner
            textSize: Theme.size(26, 17)
            iconSize: Theme.size(44, 28)
        }
        Key {
            text: "Mute"
            icon.name: "mute"
            look: SoundStatus.muted ? "rec" : "plain"
            onPressed: SoundStatus.muted = !SoundStatus.muted
        }
        Key {
            text: "Tuner"
            icon.name: "tuner"
            on: live.tuning
            onPressed: live.tuning = !live.tuning
        }
        Rectangle {
            width: foot.width - x
            height: foot.height
            radius: root.corner
            color: Theme.floor

            OutputVolume {
                anchors { fill: parent; leftMargin: root.gap; rightMargin: root.gap }
                handleSize: 0.74 * foot.height
                blockHeight: 0.3 * foot.height
                value: SoundStatus.volume
                valueText: SoundStatus.volumeText
                level: root.visible ? SoundStatus.level : 0
                isHeard: SoundStatus.isHeard
                onMoved: (value) => SoundStatus.setVolume(value)
            }
        }
    }
}
