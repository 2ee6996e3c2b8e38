import QtQuick
import Voxari

IntroPage {
    id: root
    title: "Hold a preset to save"
    text: "The presets lie below the knobs, and a tap plays one. "
        + "Hold a place to save what you hear there, or to rename or delete it."

    Row {
        anchors.centerIn: parent
        spacing: Theme.cardGap

        Repeater {
            model: ["Clean", "Crunch", ""]
            PresetPlace {
                required property int index
                required property string modelData

                width: 104 * root.unit
                height: Math.max(Theme.size(88, 60), 34 * root.unit)
                label: "1" + "ABC"[index]
                name: modelData
                exists: modelData !== ""
                live: index === 0
                hint: exists ? "" : "Hold to save"
            }
        }
    }
}
