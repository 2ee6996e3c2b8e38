import QtQuick
import QtQuick.Layouts
import Voxari

// Record one track while the others play, and mix them.
Item {
    id: root
    property var chosen: Tracks.strips[0]    // whose menu was opened last
    readonly property int lines: height > width ? 2 : 1    // of strips, and of keys below them

    readonly property var menuRows: [
        { text: "Rename", act: () => Dialogs.prompt("Name of the track", chosen.title, (title) => chosen.setTitle(title), "Rename") },
        { text: "Copy", act: () => Tracks.files.copyTrack(chosen.track) },
        { text: "Paste", act: () => Tracks.files.pasteTrack(chosen.track) },
        { text: "Clear", act: () => Tracks.files.clearTrack(chosen.track), destroys: true },
        { text: "Import", act: () => picker.open() },
    ]

    function openMenu(strip, button) {
        chosen = strip
        picker.anchorItem = button
        Dialogs.sheet(strip.title, menuRows)
    }
    function openPane(file, button) {
        pane.anchorItem = button
        rows.file = file
        pane.open()
    }
    onVisibleChanged: { pane.close(); projects.close(); picker.close() }

    component Key: PushButton {
        property real share: 104    // of the row's width

        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: share
        Layout.minimumWidth: text ? Theme.size(126, 100) : Theme.touch
        iconSize: text ? Theme.size(28, 20) : Theme.size(34, 26)
    }

    Grid {
        id: mixer
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: transport.top; margins: Theme.size(12, 3) }
        columns: 8 / root.lines
        spacing: Theme.size(root.width < 1100 ? 4 : 8, 2)

        Repeater {
            model: Tracks.strips

            FocusScope {
                required property var modelData
                width: Math.floor((mixer.width + mixer.spacing) / mixer.columns - mixer.spacing)
                height: Math.floor((mixer.height + mixer.spacing) / root.lines - mixer.spacing)
                z: activeFocus ? 1 : 0    // the frame of the focus lies over the neighbours

                MixerStrip {
                    anchors.fill: parent
                    strip: modelData
                    onMenuWanted: (button) => root.openMenu(strip, button)
                }
            }
        }
    }
    component KeyRow: RowLayout {
        spacing: Theme.cardGap
    }
    GridLayout {
        id: transport
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.size(12, 3) }
        height: root.lines * Math.max(56, Math.round(0.12 / root.lines * root.height))
        columns: 2 / root.lines
        rowSpacing: Theme.cardGap
        columnSpacing: Theme.cardGap

        KeyRow {
            Key { objectName: "back"; icon.name: "start"; Accessible.name: "Back"; onClicked: Tracks.back() }
            Key {
                objectName: "play"
                share: Theme.size(200, 170)
                look: Tracks.isRunning && !Tracks.isCounting ? "live" : "plain"
                icon.name: "play"
                Accessible.name: "Play"
                inTime: true
                onPressed: Tracks.play()
            }
            Key {
                objectName: "record"
                share: Theme.size(200, 170)
                look: Tracks.isRecording ? "rec" : "danger"
                icon.name: "record"
                Accessible.name: "Record"
                inTime: true
                onPressed: Tracks.record()
            }
            Key { on: Tracks.isFastForward; icon.name: "forward"; Accessible.name: "Forward"; onClicked: Tracks.forward() }
        }
        KeyRow {
            TracksTime {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.preferredWidth: 236
            }
            Key {
                id: setup
                share: 132
                icon.name: "settings"
                text: "Set-up"
                onClicked: root.openPane("Recorder.Setup", setup)
            }
            Key {
                id: project
                objectName: "project"
                share: 132
                icon.name: "folder"
                text: "Project"
                onClicked: { Tracks.stop(); root.openPane("Recorder.Song", project) }
            }
        }
    }

    Popover {
        id: pane
        title: rows.title
        contentItem: SettingsList { id: rows; implicitWidth: 590; implicitHeight: Math.max(contentHeight, Theme.touch) }
    }
    FileManager { id: projects; anchorItem: project; title: "Projects"; manager: Tracks.files.projects }
    SongPicker {
        id: picker
        onPicked: (song) => { close(); Tracks.files.importSong(root.chosen.track, song) }
    }
    Connections {
        target: Tracks.files
        function onRowTapped(row) {
            pane.close()
            row === "Load" ? projects.open() : Tracks.files.act(row)
        }
    }
}
