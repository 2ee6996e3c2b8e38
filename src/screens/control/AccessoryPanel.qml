import QtQuick
import Voxari

// The screen of page turner, foot-switch unit or dock: each control with its light and what it
// fires. The controls on the screen work like those on the floor.
Popover {
    id: root
    required property string kind
    property int assigning: 0
    readonly property string advice: {
        if (kind === "AirTurn") return "A page turner is a keyboard, so this window needs the keyboard focus. Page Up counts as Up, Page Down as Down."
        if (kind === "Stompbox") return "On any channel: CC 80 to 83 are the switches (64 and more is down), CC 11 is the pedal. The lights go out as CC 80 to 83 on channel 1."
        return ["1", "16"].includes(String(channel.value)) ? "The dock sends on MIDI channel 2."
            : "The dock is not heard: it sends on MIDI channel 2. Choose that channel, or all, in the settings."
    }

    title: ({ AirTurn: "Page turner", Stompbox: "Foot-switch unit", AmpDock: "Amp dock" })[kind]
    full: true
    padding: Theme.margin

    AccessoryView { id: accessory; kind: root.kind }
    AppSetting { id: channel; key: "Midi.channelSetting" }
    EventPicker { id: picker; onPicked: (descriptor) => accessory.assign(root.assigning, descriptor) }

    contentItem: ListView {
        id: rows
        clip: true
        spacing: Theme.gap2
        boundsBehavior: Flickable.StopAtBounds
        keyNavigationEnabled: false
        model: accessory.count
        header: Column {
            spacing: Theme.gap3
            bottomPadding: Theme.gap3
            onHeightChanged: Qt.callLater(rows.positionViewAtBeginning)    // a header grows upwards

            BodyText {
                width: rows.width
                wrapMode: Text.Wrap
                text: root.advice
                size: Theme.smallText
                color: Theme.soft
            }
            ChoiceRow {
                visible: accessory.sceneCount > 1
                width: rows.width
                texts: Array.from({ length: accessory.sceneCount }, (_, index) => "Scene " + (index + 1))
                currentIndex: accessory.scene
                onPicked: (index) => accessory.scene = index
            }
        }
        delegate: Item {
            id: row
            required property int index
            readonly property var control: accessory.controls[index]
            readonly property real half: (width - Theme.gap3) / 2

            width: rows.width
            height: Theme.size(72, 50)

            Timer { id: flash; interval: 500 }
            Connections {
                target: accessory
                enabled: root.kind === "AirTurn"
                function onPressed(control) { if (control === row.index) flash.restart() }
            }
            PushButton {
                visible: !row.control.isContinuous
                width: row.half
                height: row.height
                text: row.control.label
                look: row.control.isLit || flash.running ? "live" : row.control.isDown ? "on" : "plain"
                onPressedChanged: accessory.setDown(row.index, pressed)
            }
            BodyText {
                visible: row.control.isContinuous
                anchors.verticalCenter: parent.verticalCenter
                text: row.control.label
                size: Theme.smallText
                color: row.control.level > 0 ? Theme.light : Theme.text
            }
            LevelSlider {
                visible: row.control.isContinuous
                x: Theme.size(130, 96)
                width: row.half - x
                anchors.verticalCenter: parent.verticalCenter
                value: row.control.level
                Accessible.name: row.control.label
                onMoved: (value) => accessory.move(row.index, value)
            }
            PushButton {
                anchors.right: parent.right
                width: row.half
                height: row.height
                look: "quiet"
                text: row.control.title || (root.kind === "Stompbox" && row.control.isContinuous ? "PEDAL" : "NONE")
                onVisualFocusChanged: if (visualFocus) rows.positionViewAtIndex(row.index, ListView.Contain)
                onClicked: {
                    root.assigning = row.index
                    picker.ask(row.control.isContinuous ? ["float"] : ["toggle", "action"], row.control.descriptor)
                }
            }
        }
    }
}
