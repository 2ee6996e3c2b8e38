import QtQuick
import Voxari

// What the other pages leave out: treadles, icons, choices, faders of an equaliser.
Rectangle {
    color: Theme.stage
    Component.onCompleted: { Theme.compact = Qt.binding(() => width < 1000); Dialogs.host = this }

    Column {
        x: Theme.margin; y: Theme.margin
        width: parent.width - 2 * x
        spacing: Theme.gap4

        Flow {
            width: parent.width
            spacing: Theme.gap3
            Repeater {
                model: ["chain", "song", "looper", "tracks", "tuner", "cloud", "live", "settings", "play", "pause",
                    "stop", "record", "start", "back", "forward", "overdub", "left", "right", "up", "down", "close",
                    "check", "plus", "minus", "more", "volume", "mute", "folder", "copy", "move", "trash", "undo",
                    "import", "share", "edit", "search", "sound", "touch", "plug", "person", "info"]
                Icon {
                    required property string modelData
                    width: 32; height: 32
                    name: modelData
                }
            }
        }
        Row {
            spacing: Theme.gap4
            ChoiceRow {
                width: Theme.size(600, 360)
                texts: ["Factory", "Bank 1", "Rehearsal", "Summer tour"]
                currentIndex: 1
                onPicked: (index) => currentIndex = index
            }
            IntervalDisplay { value: 0.3; harmony: true }
            IntervalDisplay { value: 0.3 }
        }
        Row {
            spacing: Theme.gap4
            Treadle {
                width: Theme.size(560, 330); hinged: true; value: 0.3; label: "Volume"; valueText: (10 * value).toFixed(1)
                onMoved: (to) => value = to
            }
            Treadle {
                width: Theme.size(360, 240); value: 0.6; label: "Pitch"; valueText: (10 * value).toFixed(1)
                enamel: Theme.enamel("MOD")
                onMoved: (to) => value = to
            }
            Repeater {
                model: ["100", "400", "1.6k"]
                Fader {
                    required property int index
                    required property string modelData
                    height: Theme.size(300, 170)
                    captioned: true; centred: true; mark: 0.5; label: modelData; valueText: "+3"
                    value: 0.3 + 0.2 * index
                    handleSize: 36
                    onMoved: (to) => value = to
                }
            }
        }
        Row {
            spacing: Theme.gap4
            Knob { value: 0.4; label: "Gain"; valueText: "4.0"; diameter: Theme.size(92, 58); onMoved: (to) => value = to }
            ToggleSwitch { on: true; label: "Bright"; onClicked: on = !on }
            ListField { width: Theme.size(100, 74); label: "Voice"; texts: ["Full", "Tight"]; onPicked: (to) => value = to }
            PushButton { width: 150; icon.name: "trash"; text: "Delete"; look: "danger" }
            PushButton { width: 150; icon.name: "folder"; text: "Other bank"; look: "quiet" }
            TextEntry { placeholderText: "Search" }
            FaceTile { width: 150; height: 165; key: "Soft Clip"; name: "Мягкий"; category: "STOMP"; figure: "overdrive"; controls: 3; nameSize: 20; chosen: true }
        }
    }
}
