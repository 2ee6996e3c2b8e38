import QtQuick
import Voxari

// The output: volume, level, and how busy the processor is, or what is wrong.
Item {
    id: root
    width: Theme.compact ? slider.x + slider.width : 324

    SoundNews {}
    Connections {
        target: SoundStatus
        function onVolumeChanged() { Touched.show(slider.label, SoundStatus.volumeText) }
    }

    BodyText {
        visible: !Theme.compact
        anchors.verticalCenter: parent.verticalCenter
        text: "Out"
        size: 15
        color: Theme.soft
    }
    OutputVolume {
        id: slider
        x: Theme.size(36, sign.visible ? sign.width + Theme.gap2 : 0)
        anchors.verticalCenter: parent.verticalCenter
        value: SoundStatus.volume
        valueText: SoundStatus.volumeText
        level: SoundStatus.level
        isHeard: SoundStatus.isHeard
        onMoved: (value) => SoundStatus.setVolume(value)
    }
    Column {
        visible: !Theme.compact
        x: 236
        anchors.verticalCenter: parent.verticalCenter

        BodyText {
            text: SoundStatus.volumeText
            size: 16
            weight: Font.Bold
        }
        BodyText {
            text: SoundStatus.sign || "CPU " + SoundStatus.cpuPercent + " %"
            size: 13
            color: SoundStatus.sign ? Theme.warn : Theme.soft
        }
    }
    TapHandler {
        enabled: SoundStatus.sign !== ""
        onTapped: SoundStatus.asked()
    }
    // Beside the volume, which a song or a loop needs even when no guitar comes in.
    PushButton {
        id: sign
        visible: Theme.compact && SoundStatus.sign !== ""
        anchors.verticalCenter: parent.verticalCenter
        width: 56
        height: 44
        look: "quiet"
        Accessible.name: SoundStatus.sign
        onClicked: SoundStatus.asked()

        BodyText {
            anchors.centerIn: parent
            text: SoundStatus.sign.replace(" ", "\n")
            size: 13
            color: Theme.warn
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
