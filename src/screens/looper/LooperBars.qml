import QtQuick
import QtQuick.Layouts
import Voxari

// The ring with the bar's number, the bars to record, and how a recording starts.
ColumnLayout {
    id: root
    spacing: Theme.gap3

    function barsText(count) { return count === 1 ? "1 bar" : count + " bars" }

    Item {
        Layout.fillWidth: true
        Layout.fillHeight: true

        BarRing {
            id: ring
            anchors.centerIn: parent
            width: Math.max(1, Math.min(parent.width, parent.height) - 2 * Theme.gap4)
            height: width
            bars: Looper.bars
            elapsed: root.visible ? Looper.barsElapsed : 0
            lit: Looper.isRecording ? Theme.rec : Theme.light
        }
        LoopString {
            anchors.centerIn: parent
            width: Math.round(0.78 * ring.width)
            height: width
            bent: Looper.hasTake || Looper.bar > 0
            live: Looper.isPlaying || Looper.isRecording
        }
        Column {
            anchors.centerIn: parent
            spacing: Looper.bar > 0 ? 0 : Theme.gap2
            TitleText {
                objectName: "state"
                anchors.horizontalCenter: parent.horizontalCenter
                text: Looper.bar > 0 ? Looper.bar
                    : Looper.isArmed ? "Ready"
                    : Looper.hasTake ? "Stopped"
                    : Looper.isUnreadable ? "Unreadable" : "Empty"
                Accessible.role: Accessible.StaticText
                Accessible.name: (Looper.bar > 0 ? "Bar " : "") + text
                size: Math.max(12, Math.round(ring.width * (Looper.bar > 0 ? 0.33 : 0.13)))
                color: Looper.isRecording ? Theme.rec : Looper.isPlaying ? Theme.light : Theme.soft
            }
            BodyText {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: Looper.bar > 0 || Looper.isIdle && Looper.hasTake
                text: (Looper.bar > 0 ? "of " : "") + root.barsText(Looper.bars)
                size: Math.max(Theme.largeText, Math.round(0.05 * ring.width))
                color: Theme.soft
            }
        }
    }
    RowLayout {
        Layout.fillHeight: false
        Layout.minimumHeight: Theme.touch
        Layout.leftMargin: Theme.size(Theme.gap6, 4)
        Layout.rightMargin: Layout.leftMargin

        PushButton {
            icon.name: "minus"
            visible: Looper.endsAfterBars
            enabled: Looper.isIdle && Looper.barsToRecord > 1
            autoRepeat: true
            Accessible.name: "Fewer bars"
            onClicked: Looper.stepBars(-1)
        }
        BodyText {
            Layout.fillWidth: true
            horizontalAlignment: Text.AlignHCenter
            text: Looper.endsAfterBars ? root.barsText(Looper.barsToRecord)
                : "You stop it, at a full bar of " + Metronome.tempo.toFixed(0) + " bpm"
            size: Looper.endsAfterBars ? Theme.valueText : Theme.largeText
            color: Looper.isIdle && Looper.endsAfterBars ? Theme.text : Theme.soft
        }
        PushButton {
            objectName: "moreBars"
            icon.name: "plus"
            visible: Looper.endsAfterBars
            enabled: Looper.isIdle
            autoRepeat: true
            Accessible.name: "More bars"
            onClicked: Looper.stepBars(1)
        }
    }
    BodyText {
        Layout.alignment: Qt.AlignHCenter
        Layout.bottomMargin: Theme.size(32, 4)
        text: Looper.startText
        color: Theme.soft
    }
}
