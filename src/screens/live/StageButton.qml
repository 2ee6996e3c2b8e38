import QtQuick
import Voxari

// One of the ten buttons of the stage, readable from where the player stands.
//   control   as AccessoryView gives it
PushButton {
    id: root
    required property var control
    readonly property string slotPrefix: "Preset.ChangeToPagePreset"
    readonly property int place: control.descriptor.startsWith(slotPrefix) ? Number(control.descriptor.slice(slotPrefix.length)) - 1 : -1
    readonly property string arrow: ({ "Preset.NextPresetPage": "up", "Preset.PrevPresetPage": "down" })[control.descriptor] ?? ""
    readonly property bool isEmpty: place >= 0 && !Presets.playable[place]
    readonly property bool sounds: place >= 0 && Presets.sounding === 4 * Presets.page + place
    readonly property bool lit: control.isLit && !control.isAction
    // Lit, but the looper still counts in, or waits for a note.
    readonly property bool waits: control.descriptor === "Sampler.ToggleRecord" && Looper.isArmed
    readonly property real unit: Math.min(width / 238, height / 200)

    inTime: true
    opacity: isEmpty ? 0.38 : 1
    radius: 32 * unit
    text: place >= 0 ? "ABCD".charAt(place) : arrow ? "Page" : waits ? "Ready" : control.title || "None"

    background: Rectangle {
        readonly property color rest: root.sounds ? Theme.light : root.lit ? Theme.glow : Theme.floor
        radius: root.radius
        color: root.pressed ? Qt.lighter(rest, 1.5) : rest
        border {
            width: root.lit ? Theme.size(6, 4) : Theme.size(3, 2)
            color: root.lit || root.sounds ? Theme.light : Theme.edge
        }
        FocusFrame { active: root.visualFocus; around: root.radius }
    }
    contentItem: Item {
        Icon {
            visible: root.arrow !== ""
            anchors { centerIn: parent; verticalCenterOffset: -22 * root.unit }
            width: 120 * root.unit
            height: width
            name: root.arrow
            lineWidth: 4.4
            color: Theme.text
        }
        BodyText {
            visible: root.arrow !== ""
            anchors { centerIn: parent; verticalCenterOffset: 54 * root.unit }
            text: root.text
            size: Math.round(28 * root.unit)
            weight: Font.Bold
        }
        TitleText {
            visible: root.arrow === ""
            anchors { fill: parent; margins: 14 * root.unit }
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            wrapMode: Text.WordWrap
            fontSizeMode: Text.Fit
            minimumPixelSize: 14
            text: root.text
            size: Math.round((root.place >= 0 ? 150 : 54) * root.unit)
            color: root.sounds ? Theme.ink : root.lit ? Theme.light : root.place >= 0 || root.control.isAction ? Theme.text : Theme.soft
        }
    }
}
