import QtQuick
import Voxari

// What the tuner measures by.
//   listener   hears the reference when it is measured
Popover {
    id: root
    required property TunerController listener
    readonly property int line: Theme.size(84, 64)

    function isReference(hz) { return hz >= 400 && hz <= 500 }

    title: "Tuner"
    padding: Theme.size(24, 14)
    topPadding: full ? headHeight + 8 : padding

    component Line: Item {
        property string text

        width: root.full ? root.availableWidth : 620
        height: root.line

        BodyText {
            anchors.verticalCenter: parent.verticalCenter
            text: parent.text
            size: Theme.largeText
        }
    }

    contentItem: Column {
        Line {
            text: "Reference A, in Hz"

            TextEntry {
                id: entry
                anchors { right: measure.left; rightMargin: Theme.gap3; verticalCenter: parent.verticalCenter }
                width: Theme.size(150, 130)
                text: TunerSettings.a4Hz.toFixed(1)
                inputMethodHints: Qt.ImhFormattedNumbersOnly
                onAccepted: {
                    if (!root.isReference(Number(text))) return Dialogs.alert("", "The frequency must be between 400 and 500 Hz.")
                    focus = false
                }
                onEditingFinished: {
                    if (root.isReference(Number(text))) TunerSettings.a4Hz = Number(text)
                    text = TunerSettings.a4Hz.toFixed(1)
                }
            }
            PushButton {
                id: measure
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: Theme.size(170, 130)
                height: Theme.size(56, 48)
                raised: true
                text: pressed ? "Play an A" : "Hold to measure"
                textSize: Theme.size(16, 13)
                onReleased: entry.editingFinished()
                onCanceled: entry.editingFinished()

                Timer {
                    interval: 100
                    repeat: true
                    running: measure.pressed
                    onTriggered: if (root.isReference(root.listener.hz)) entry.text = root.listener.hz.toFixed(1)
                }
            }
        }
        Line {
            text: "Temperament"

            ListField {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: Theme.size(300, 240)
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
    }
}
