import QtQuick
import QtQuick.Templates as T
import Voxari

// All effects that may stand in the chosen place. A tap puts one there and leaves the others at
// hand, to compare them by ear. A double tap keeps it, and the cross brings back what was there.
//   picker   the FxPicker behind it
Rectangle {
    id: root
    required property FxPicker picker
    signal finished()

    function bringBack() {
        picker.bringBack()
        finished()
    }

    color: Theme.floor
    clip: true    // tiles that scroll away neither show nor take taps beyond it

    Connections {
        target: SoundFlow
        function onSelectedFxChanged() { root.picker.followSelection() }
    }
    Shortcut { sequence: "Escape"; enabled: root.visible; onActivated: root.bringBack() }

    Row {
        id: categories
        visible: !root.picker.forAmp
        x: Theme.margin
        y: Theme.size(14, 8)
        spacing: Theme.cardGap
        Repeater {
            model: [["NG", "Dynamics", "gate"], ["FILT", "Filter", "equaliser"], ["STOMP", "Drive", "overdrive"],
                    ["MOD", "Modulation", "chorus"], ["DLY", "Delay", "delay"], ["RVB", "Reverb", "hall"]]
            T.AbstractButton {
                id: category
                required property var modelData
                readonly property bool chosen: root.picker.category === modelData[0]
                width: (close.x - categories.x) / 6 - categories.spacing
                height: close.height
                focusPolicy: Qt.TabFocus
                Accessible.name: modelData[1]
                onClicked: root.picker.category = modelData[0]

                background: Rectangle {
                    radius: Theme.buttonRadius
                    color: category.pressed ? "#4C4459" : category.chosen ? Theme.enamel(category.modelData[0]).mid : Theme.riser
                    border { color: Theme.light; width: category.chosen ? 3 : 0 }
                    FocusFrame { active: category.visualFocus; around: Theme.buttonRadius; outside: 6 }
                }
                contentItem: Item {
                    TitleText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: Theme.size(9, 15)
                        text: category.modelData[1]
                        size: Theme.size(20, 15)
                        color: category.chosen ? Theme.text : Theme.soft
                    }
                    Face {
                        visible: !Theme.compact
                        x: 4; y: 34
                        width: parent.width - 8
                        height: 38
                        key: "category"
                        category: category.modelData[0]
                        figure: category.modelData[2]
                        form: Face.Wave
                        on: category.chosen
                        stringY: 19
                        amplitude: 13
                        stringWidth: 2.2
                    }
                }
            }
        }
    }
    TitleText {
        visible: root.picker.forAmp
        x: Theme.margin + Theme.size(6, 4)
        anchors.verticalCenter: close.verticalCenter
        text: "Amplifiers"
        size: Theme.largeTitle
    }
    PushButton {
        id: close
        x: parent.width - width - Theme.margin
        y: categories.y
        width: Theme.size(74, 50)
        height: Theme.size(76, 52)
        look: "quiet"
        icon.name: "close"
        Accessible.name: "Bring back"
        onClicked: root.bringBack()
    }

    BodyText {
        id: hint
        anchors.horizontalCenter: parent.horizontalCenter
        y: close.y + close.height + 1
        text: InputUse.byKeys ? "Return tries an effect, Return again keeps it. Escape brings the old one back."
                              : "Tap to try an effect, double tap to keep it. The cross brings the old one back."
        size: Theme.size(13, 12)
        weight: Font.Medium
        color: Theme.soft
    }
    FxOffers {
        y: Theme.size(110, 76)
        width: parent.width
        height: parent.height - y - Theme.size(8, 4)    // clear of the frame around a tile in the last row
        picker: root.picker
        onKept: root.finished()
        Component.onCompleted: forceActiveFocus()
    }
}
