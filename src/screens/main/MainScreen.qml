import QtQuick
import Voxari

// The window: rail, top bar and the screen that was chosen. Each screen is made when it is first
// shown, and keeps its state from then on; "visible" tells it whether it is on.
Rectangle {
    id: root

    color: Theme.stage
    Component.onCompleted: {
        Theme.compact = Qt.binding(() => width < 1000 || height < 640)
        Theme.growth = Qt.binding(() => Math.max(1, Math.min(width / 1280, height / 800, 1.5)))
        Theme.knobMethod = Qt.binding(() => knobMethod.value)
        Theme.knobGlow = Qt.binding(() => knobGlow.value)
        Dialogs.host = this
    }

    AppSetting { id: knobMethod; key: "Main.KnobControlMethod" }
    AppSetting { id: knobGlow; key: "GUI.enableKnobGlow" }

    UndoKeys {}
    BugReportDialogs {}
    PackDialogs {}
    BackupDialogs {}
    SongNews {}
    LooperNews {}
    AccountDialogs {}
    SharingDialogs {}
    TracksNews {}
    KeyboardHost {}
    PushNews {
        onShown: (message, title, text, hasLink) => {
            const buttons = hasLink ? [{ text: "Close" }, { text: "View", look: "next" }] : [{ text: "Close" }]
            Dialogs.show({ title, text, buttons }, (index) => answer(message, index === 1))
        }
    }

    TopBar {
        visible: !Navigation.isWhole
        x: Theme.railWidth
        width: root.width - x
        height: Theme.barHeight
    }
    Rail {
        visible: !Navigation.isWhole
        width: Theme.railWidth
        height: root.height
    }
    // Above the rail, into which the string of the chain runs.
    Repeater {
        model: Navigation.screens

        Loader {
            required property var modelData
            readonly property bool isCurrent: Navigation.current === modelData.id
            property bool wanted: false

            x: modelData.isWhole ? 0 : Theme.railWidth
            y: modelData.isWhole ? 0 : Theme.barHeight
            width: root.width - x
            height: root.height - y
            visible: isCurrent
            active: wanted
            source: modelData.file
            onIsCurrentChanged: if (isCurrent) wanted = true
            // Behind the tuner, which comes and goes, what was begun waits, as forms do.
            readonly property bool isLeft: ![modelData.id, Navigation.Tuner].includes(Navigation.current)
            onIsLeftChanged: if (isLeft && item?.leave) item.leave()
            // Only now: the top bar listens to their news. The chain brings back the last sound,
            // whatever is shown.
            Component.onCompleted: wanted = isCurrent || modelData.id === Navigation.Chain
        }
    }
    IntroLayer { anchors.fill: parent }
}
