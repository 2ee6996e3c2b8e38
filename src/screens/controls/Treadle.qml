import QtQuick
import Voxari

// A foot pedal's plate, as wide as its place allows. All of it takes the touch.
//   value    0 toe up, 1 toe down; the answer to moved() comes back by the binding
//   hinged   seen from the side, and turned round its hinge: volume and wah. Else from above, and
//            pushed up and down: pitch, and any that is too narrow to be known from the side
//   enamel   the colours of its effect's face
//   label, valueText   below it
//   live     false while its effect is off
ValueControl {
    id: root
    property bool hinged: false
    property var enamel: Theme.enamel("FILT")
    property bool live: true
    readonly property real line: label ? Theme.size(30, 22) : 0
    readonly property bool fromSide: hinged && width >= 1.3 * (height - line)

    implicitWidth: Theme.size(800, 420)
    implicitHeight: Theme.size(300, 150) + line
    pressed: touch.pressed
    onNudged: (way) => moved(Math.max(0, Math.min(1, value + way)))
    Keys.onUpPressed: nudged(0.05)
    Keys.onDownPressed: nudged(-0.05)

    TreadlePlate {
        width: parent.width
        height: parent.height - root.line
        value: root.value
        hinged: root.fromSide
        color: root.live ? root.enamel.mid : Theme.riser
        ribColor: root.live ? root.enamel.form : Theme.edge
        lipColor: root.live ? root.enamel.deep : "#0A080C"
    }
    Row {
        visible: root.label !== ""
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height - root.line
        spacing: 10
        BodyText { text: root.label; color: root.live ? Theme.text : Theme.soft }
        BodyText { text: root.valueText; weight: Font.Bold; color: root.live ? Theme.light : Theme.soft }
    }
    TreadleTouch {
        id: touch
        width: parent.width
        height: parent.height - root.line
        value: root.value
        hinged: root.fromSide
        onMoved: (value) => root.moved(value)
    }
    FocusFrame { active: root.visualFocus; around: 24 }
}
