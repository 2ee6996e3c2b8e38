import QtQuick
import QtQuick.Layouts
import Voxari

// Record a phrase in time, loop it, and play over it.
Item {
    id: root
    readonly property bool isTall: height > width    // then the ring lies above the buttons
    readonly property real margin: Theme.size(24, 8)
    readonly property real keyHeight: Math.round((isTall ? 0.11 : 0.225) * height)

    function openPane(file, button) {
        pane.anchorItem = button
        rows.file = file
        pane.open()
    }
    readonly property bool offersPanes: visible && Looper.isIdle    // a foot switch may start it under an open one
    onOffersPanesChanged: if (!offersPanes) { pane.close(); browser.close(); picker.close() }

    component Cell: PushButton {
        Layout.fillWidth: true
        Layout.fillHeight: true
        Layout.preferredWidth: 1
    }
    component Key: Cell {    // acts when it is pressed: a finger stays for 0.1 s, which is a note
        Layout.fillHeight: false
        Layout.preferredHeight: root.keyHeight
        radius: Theme.panelRadius
        textSize: Theme.valueText
        iconSize: Math.round(0.32 * root.keyHeight)
        stacked: true
        inTime: true
    }
    component Level: Knob {
        Layout.fillWidth: true
        touchedLabel: label + " level"
        diameter: Math.round(Math.min(0.17 * root.height, (root.isTall ? 0.17 : 0.11) * root.width))
        defaultValue: 0.5
        capColor: Theme.riser
    }

    LooperBars {
        id: bars
        x: root.margin
        y: root.margin
        width: root.isTall ? root.width - 2 * x : 0.41 * root.width
        height: root.isTall ? 0.44 * root.height : root.height - 2 * y
    }
    GridLayout {
        x: root.margin + (root.isTall ? 0 : bars.x + bars.width)
        y: root.margin + (root.isTall ? bars.y + bars.height : 0)
        width: root.width - x - root.margin
        height: root.height - y - root.margin
        columns: 2
        rowSpacing: Theme.size(14, 6)
        columnSpacing: rowSpacing

        Key {
            objectName: "record"
            look: Looper.isRecording ? "rec" : "danger"
            icon.name: "record"
            text: "Record"
            onPressed: Looper.record()
        }
        Key {
            objectName: "play"
            look: Looper.isPlaying ? "live" : Looper.isRecording ? "on" : "plain"
            icon.name: "play"
            text: "Play"
            onPressed: Looper.play()
        }
        Key { objectName: "overdub"; on: Looper.isOverdubbing; icon.name: "overdub"; text: "Overdub"; onPressed: Looper.overdub() }
        Key { objectName: "stop"; icon.name: "stop"; text: "Stop"; onPressed: Looper.stop() }
        ColumnLayout {
            Layout.preferredWidth: 1
            spacing: Theme.gap4

            Cell { icon.name: "undo"; text: "Undo"; textSize: Theme.largeText; onClicked: Looper.undo() }
            RowLayout {
                Layout.fillHeight: false
                Level { label: "Loop"; value: Looper.loopLevel; valueText: Looper.loopLevelText; onMoved: (value) => Looper.setLoopLevel(value) }
                Level { label: "Guitar"; value: Looper.guitarLevel; valueText: Looper.guitarLevelText; onMoved: (value) => Looper.setGuitarLevel(value) }
            }
        }
        ColumnLayout {
            Layout.preferredWidth: 1
            spacing: Theme.size(12, 5)

            TitleText {
                Layout.fillWidth: true
                Layout.fillHeight: true
                Layout.leftMargin: Theme.gap2
                text: Looper.files.title
                Accessible.role: Accessible.StaticText
                Accessible.name: text
                size: Theme.largeTitle
                elide: Text.ElideRight
                verticalAlignment: Text.AlignVCenter
            }
            Cell {
                id: load
                objectName: "import"
                enabled: Looper.isIdle
                icon.name: "import"
                text: "Import"
                onClicked: root.openPane("Sampler.Import", load)
            }
            Cell {
                id: share
                objectName: "share"
                enabled: Looper.isIdle && Looper.hasTake
                icon.name: "share"
                text: "Save and share"
                onClicked: { Looper.files.offerTitle(); root.openPane("SamplerExport", share) }
            }
            Cell {
                id: modes
                enabled: Looper.isIdle
                icon.name: "settings"
                text: "Looper settings"
                onClicked: { Looper.log("ClickSettings"); root.openPane("SamplerSettings", modes) }
            }
        }
    }

    Popover {
        id: pane
        objectName: "pane"
        title: rows.title
        contentItem: SettingsList { id: rows; implicitWidth: 710; implicitHeight: Math.max(contentHeight, Theme.touch) }
    }
    FileManager { id: browser; anchorItem: load; title: "Saved loops"; manager: Looper.files.browser }
    SongPicker {
        id: picker
        anchorItem: load
        onPicked: (song) => { close(); Looper.files.importSong(song) }
    }
    Connections {
        target: Looper.files
        function onRowTapped(row) {
            pane.close()
            Looper.files.act(row)
            if (row === "Import.File") browser.open()
            if (row === "Import.iPodLibrary") picker.open()
        }
    }
}
