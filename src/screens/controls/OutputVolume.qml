import QtQuick
import Voxari

// The output: its meter is the track of the volume handle.
//   value   of the volume, 0 to 1; the answer to moved() comes back by the binding
//   level   of the sound, 0 to 1
//   isHeard   false makes it grey
LevelSlider {
    id: root
    property real level: 0
    property bool isHeard: true
    property real blockHeight: 10

    implicitWidth: Theme.size(190, 150)
    implicitHeight: Theme.size(53, 47)
    handleSize: 30
    groundColor: Theme.floor
    label: "Output"

    track: Item {
        BlockMeter {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            height: root.blockHeight
            level: root.level
            isHeard: root.isHeard
        }
    }
}
