import QtQuick
import Voxari

// What the tuner measures by.
//   listener   hears the reference when it is measured
Popover {
    id: root
    required property TunerController listener
    readonly property int line: Theme.size(70, 50)

    function isReference(hz) { return hz >= 400 && hz <= 500 }
    function hzIn(text) { return Number(text.replace(",", ".")) }
    function acceptReference() {
        if (isReference(hzIn(entry.text))) return measure.forceActiveFocus()
        entry.isAsking = true
        Dialogs.alert("", "The frequency must be between 400 and 500 Hz.", () => {
            entry.isAsking = false
            entry.forceActiveFocus()
        })
    }

    title: "Tuner"
    padding: Theme.size(24, 14)
    topPadding: full ? headHeight + 8 : padding

    component Line: Item {
        id: row
        property string text
        property string note    // what it changes

        width: root.full ? root.availableWidth : 760
        height: root.line

        Column {
            anchors.verticalCenter: parent.verticalCenter

            BodyText {
                text: row.text
                size: Theme.largeText
            }
            BodyText {
                visible: text !== ""
                text: row.note
                size: Theme.tinyText
                weight: Font.Medium
                color: Theme.soft
            }
        }
    }

    contentItem: Flickable {    // scrolls only in a window that is too low for it
        id: page
        implicitWidth: rows.implicitWidth
        implicitHeight: rows.implicitHeight
        contentHeight: rows.height
        interactive: contentHeight > height + 1
        clip: interactive
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: rows

            Line {
                text: "Reference A, in Hz"
                note: measure.pressed ? "Play an A." : ""

                TextEntry {
                    id: entry
                    property bool isAsking: false    // the alert has the focus for a moment
                    anchors { right: measure.left; rightMargin: Theme.gap3; verticalCenter: parent.verticalCenter }
                    width: Theme.size(150, 130)
                    Accessible.name: "Reference A"
                    text: TunerSettings.a4Hz.toFixed(1)
                    inputMethodHints: Qt.ImhFormattedNumbersOnly
                    // Not on "accepted": that comes after the end of the editing has put the text back.
                    Keys.onReturnPressed: root.acceptReference()
                    Keys.onEnterPressed: root.acceptReference()
                    onActiveFocusChanged: if (activeFocus) page.contentY = 0
                    onEditingFinished: {
                        if (isAsking) return
                        const hz = root.hzIn(text)
                        if (root.isReference(hz)) TunerSettings.a4Hz = hz
                        text = Math.max(400, Math.min(500, hz || TunerSettings.a4Hz)).toFixed(1)
                    }
                }
                PushButton {
                    id: measure
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: Theme.size(170, 130)
                    height: Theme.size(56, 48)
                    raised: true
                    text: pressed ? "Measuring" : "Hold to measure"
                    textSize: Theme.size(16, 13)
                    onReleased: entry.editingFinished()
                    onCanceled: entry.editingFinished()

                    Timer {
                        interval: 100
                        repeat: true
                        running: measure.pressed
                        onTriggered: if (root.listener.hasPitch && root.isReference(root.listener.hz)) entry.text = root.listener.hz.toFixed(1)
                    }
                }
            }
            Line {
                text: "Temperament"

                ListField {
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: Theme.size(300, 240)
                    title: "Temperament"
                    texts: ["Equal", "Pythagorean", "Quarter-comma meantone", "Just"]
                    value: TunerSettings.temperament
                    onPicked: (value) => TunerSettings.temperament = value
                }
            }
            Line {
                text: "Guitar is tuned"

                ListField {
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: Theme.size(300, 240)
                    title: "Guitar is tuned"
                    texts: values.map((semitones) => {
                        const count = Math.abs(semitones)
                        return count === 0 ? "At concert pitch" : count + (count === 1 ? " semitone " : " semitones ") + (semitones < 0 ? "lower" : "higher")
                    })
                    values: [-6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6]
                    value: TunerSettings.transposition
                    onPicked: (value) => TunerSettings.transposition = value
                }
            }
            Line {
                text: "Needle"

                ChoiceRow {
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: Theme.size(300, 240)
                    height: Theme.size(56, 48)
                    raised: true
                    textSize: Theme.size(17, 14)
                    texts: ["Quick", "Normal", "Calm"]
                    currentIndex: TunerSettings.damping
                    onPicked: (index) => TunerSettings.damping = index
                }
            }
            Repeater {
                model: [["Faintest note", "Higher ignores faint tones, such as hum."],
                        ["Quiet playing", "Lower amplifies a soft guitar more, and its noise."],
                        ["Silence", "Higher lets go of a dying string sooner."]]
                Line {
                    id: threshold
                    required property int index
                    required property var modelData
                    text: modelData[0]
                    note: modelData[1]

                    BodyText {
                        anchors { right: slider.left; rightMargin: Theme.gap3; verticalCenter: parent.verticalCenter }
                        text: slider.valueText
                        color: Theme.light
                    }
                    LevelSlider {
                        id: slider
                        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                        width: Theme.size(300, 240)
                        handleSize: Theme.size(40, 32)
                        groundColor: root.full ? Theme.stage : Theme.riser
                        value: TunerSettings.thresholds[threshold.index]
                        defaultValue: TunerSettings.initialThresholds[threshold.index]
                        Accessible.name: threshold.text
                        valueText: value.toFixed(2)
                        onMoved: (value) => TunerSettings.setThreshold(threshold.index, value)
                    }
                }
            }
            Line {
                text: "Something is wrong"
                note: "Writes a mail with the log and a description of this computer."

                PushButton {
                    objectName: "report"
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    width: Theme.size(200, 160)
                    height: Theme.touch
                    raised: !root.full
                    text: "Report a fault"
                    onVisualFocusChanged: if (visualFocus) page.contentY = Math.max(0, page.contentHeight - page.height)
                    onClicked: BugReport.createAttachFile()
                }
            }
        }
    }
}
