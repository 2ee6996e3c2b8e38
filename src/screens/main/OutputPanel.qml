import QtQuick
import Voxari

// The output: volume, level, and how busy the processor is, or what is wrong.
Item {
    id: root
    width: Theme.compact ? slider.x + slider.width : 324

    SoundNews { id: news }
    Connections {
        target: SoundStatus
        function onVolumeChanged() { Touched.show(slider.label, SoundStatus.volumeText) }
    }

    Icon {
        visible: !Theme.compact
        anchors.verticalCenter: parent.verticalCenter
        width: 24
        height: 24
        name: "volume"
        color: Theme.soft
    }
    OutputVolume {
        id: slider
        x: Theme.size(36, sign.visible ? sign.width + Theme.gap2 : 0)
        anchors.verticalCenter: parent.verticalCenter
        value: SoundStatus.volume
        valueText: SoundStatus.volumeText
        level: SoundStatus.level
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
            text: news.sign || "CPU " + SoundStatus.cpuPercent + " %"
            size: 13
            color: news.sign ? Theme.warn : Theme.soft
        }
    }
    TapHandler {
        enabled: news.sign !== ""
        onTapped: news.tell()
    }
    // Beside the volume, which a song or a loop needs even when no guitar comes in.
    PushButton {
        id: sign
        visible: Theme.compact && news.sign !== ""
        anchors.verticalCenter: parent.verticalCenter
        width: 56
        height: 44
        look: "quiet"
        Accessible.name: news.sign
        onClicked: news.tell()

        BodyText {
            anchors.centerIn: parent
            text: news.sign.replace(" ", "\n")
            size: 13
            color: Theme.warn
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
