import QtQuick
import QtQuick.Templates as T
import Voxari

// Teaches the gestures that can't be guessed. It fades out and in eleven times, with the next text
// each time, and then stays away. It waits while it can't be seen, also below a dialog.
//   lifted   [{from, to}]: where tiles that are off hang in its band, from left to right
Item {
    id: root
    property var lifted: []
    readonly property var texts: ["Tap to choose", "Double tap to change", "Drag up to switch off", "Drag sideways to move"]
    property int stage: 11
    property real strength: 1

    // The widest stretch between them.
    readonly property rect ground: {
        let best = Qt.rect(0, 0, 0, height), left = 0
        for (const tile of lifted.concat({ from: width, to: width })) {
            const right = Math.min(width, tile.from)
            if (right - left > best.width) best = Qt.rect(left, 0, right - left, height)
            left = Math.max(left, tile.to)
        }
        return best
    }

    visible: stage > 0 && !QKIntroView.playing && !T.Overlay.overlay?.visibleChildren.length

    BodyText {
        id: line
        visible: width + Theme.gap4 <= root.ground.width
        x: Math.round(root.ground.x + (root.ground.width - width) / 2)
        anchors.verticalCenter: parent.verticalCenter
        text: root.texts[Math.floor((12 - root.stage) / 2) % root.texts.length]
        size: Theme.labelText
        color: Theme.light
        opacity: Math.round(root.strength * 8) / 8      // few pictures a second
    }
    SequentialAnimation {
        running: true
        paused: running && !line.visible
        loops: 6
        NumberAnimation { target: root; property: "strength"; to: 0; duration: 2000; easing.type: Easing.InOutQuad }
        ScriptAction { script: --root.stage }
        NumberAnimation { target: root; property: "strength"; to: 1; duration: 2000; easing.type: Easing.InOutQuad }
        ScriptAction { script: --root.stage }
    }
}
