import QtQuick
import QtQuick.Templates as T
import Voxari

// Shows the chosen entry of a list; a tap opens all of them.
//   texts        of the entries
//   values       of the entries, in single precision; empty: their numbers, from 0
//   value        of the chosen entry; the answer to picked() comes back by the binding
//   picked(value)   comes for every choice, also of the entry that is chosen already
//   label        below the field, as with a knob
//   title        above the opened list when compact, and in the top bar
//   diameter     of the knobs beside it, so that the labels stand in line
//   live         false while its effect is off
//   staysOpen    after a choice, to compare by ear
//   ofEffect     the list closes when another preset comes
T.AbstractButton {
    id: root
    property var texts: []
    property list<real> values
    property real value: 0
    property string label
    property string title: label
    property bool live: true
    property bool staysOpen: true
    property bool ofEffect: false
    property real fieldHeight: Theme.size(56, 47)
    property real diameter: label ? Theme.size(92, 58) : fieldHeight
    property int textSize: Theme.size(16, 13)
    readonly property real line: Math.round(textSize * 1.47)
    readonly property bool tight: width < 120 || chosen.advanceWidth > width - 48
    signal picked(real value)

    // Of two equal values the later one counts.
    readonly property int currentIndex: {
        if (values.length === 0) return Math.max(0, Math.min(texts.length - 1, Math.round(value)))
        let nearest = 0
        for (let i = 1; i < values.length; ++i) {
            if (Math.abs(Math.fround(values[i]) - value) <= Math.abs(Math.fround(values[nearest]) - value)) nearest = i
        }
        return nearest
    }

    function pick(index) {
        picked(values.length === 0 ? index : Math.fround(values[index]))
        if (label) Touched.show(title, texts[index])
    }

    implicitWidth: Theme.size(190, 130)
    implicitHeight: label ? diameter + 2 * line : fieldHeight
    opacity: enabled ? 1 : 0.38
    focusPolicy: Qt.StrongFocus
    Accessible.name: title
    Accessible.description: chosen.text
    z: visualFocus ? 1 : 0
    onClicked: menu.active = true

    TextMetrics {
        id: chosen
        text: root.texts[root.currentIndex] ?? ""
        font { family: Theme.bodyFont; weight: Font.DemiBold; pixelSize: Theme.size(17, 14) }
    }

    background: Item {
        Rectangle {
            width: parent.width
            height: root.fieldHeight
            y: ((root.label ? root.diameter : parent.height) - height) / 2
            radius: Theme.size(14, 11)
            color: root.pressed ? Theme.riser : "#120F15"
            border { color: Theme.rule; width: 2 }

            BodyText {
                x: root.tight ? 8 : Theme.size(14, 8)
                width: parent.width - x - (root.tight ? 26 : 34)
                anchors.verticalCenter: parent.verticalCenter
                text: chosen.text
                size: Theme.size(17, 14)
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 12
                elide: Text.ElideRight
                color: root.live ? Theme.light : Theme.soft
            }
            Icon {
                width: 20; height: 20
                x: parent.width - width - (root.tight ? 5 : Theme.size(11, 6))
                anchors.verticalCenter: parent.verticalCenter
                name: "down"
                lineWidth: 2.8
                color: Theme.soft
            }
        }
        Caption { y: root.diameter; label: root.label; textSize: root.textSize; live: root.live }
        FocusFrame { active: root.visualFocus; around: 14 }
    }
    Loader {
        id: menu
        active: false
        sourceComponent: ChoiceMenu {
            anchorItem: root
            title: root.title
            texts: root.texts
            currentIndex: root.currentIndex
            staysOpen: root.staysOpen
            ofEffect: root.ofEffect
            onPicked: (index) => root.pick(index)
            onClosed: menu.active = false
            Component.onCompleted: open()
        }
    }
}
