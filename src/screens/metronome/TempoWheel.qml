import QtQuick
import Voxari

// A scale that a finger pulls or flicks past the pick. It follows the metronome when left alone.
Rectangle {
    id: root
    readonly property real spacing: Theme.size(16, 13)
    readonly property real from: 40
    readonly property real to: 400

    function follow() { if (!flick.moving) flick.contentX = (Metronome.tempo - from) * spacing }

    radius: Theme.size(18, 13)
    color: Theme.compact ? Theme.floor : Theme.stage    // lies on the stage itself when compact
    activeFocusOnTab: true
    Accessible.role: Accessible.Slider
    Accessible.name: "Tempo"
    Accessible.description: Metronome.tempo
    Keys.onPressed: (event) => {
        const steps = { [Qt.Key_Up]: 1, [Qt.Key_Right]: 1, [Qt.Key_Down]: -1, [Qt.Key_Left]: -1,
                        [Qt.Key_PageUp]: 10, [Qt.Key_PageDown]: -10 }
        if (!(event.key in steps)) return
        Metronome.tempo = Math.max(from, Math.min(to, Metronome.tempo + steps[event.key]))
        event.accepted = true
    }
    onSpacingChanged: follow()
    Component.onCompleted: follow()

    TempoScale {
        id: scale
        anchors.fill: parent
        spacing: root.spacing
        from: root.from
        to: root.to
        tempo: root.from + flick.contentX / root.spacing
        font { family: Theme.bodyFont; weight: Font.DemiBold; pixelSize: Theme.size(17, 14) }
    }
    Pick {
        width: Theme.size(35, 26)
        height: width
        x: (root.width - width) / 2
        y: root.height - height - Theme.size(3, 2)
        direction: 0
        color: Theme.light
    }
    Flickable {
        id: flick
        anchors.fill: parent
        contentWidth: width + (root.to - root.from) * root.spacing
        boundsBehavior: Flickable.StopAtBounds
        onContentXChanged: if (moving) Metronome.tempo = Math.round(scale.tempo)
        onMovingChanged: root.follow()
    }
    FocusFrame { active: root.activeFocus && InputUse.byKeys; around: root.radius }
    Connections {
        target: Metronome
        function onSettingsChanged() { root.follow() }
    }
}
