import QtQuick
import Voxari

// An effect as a tile: its face with the name on it, as in the chain and the picker.
//   key, category, figure, picture, name, on   of the effect
//   kind       a second line below the name, as in the picker
//   controls   how many dots below the name; 0: none
//   chosen     with a frame of light around it
//   pressed    shrinks to 93 %
//   growth     of its lettering, on a tile that is larger than the design's
//   fadeTime   as in Face
Item {
    id: root
    property alias key: face.key
    property alias category: face.category
    property alias figure: face.figure
    property alias picture: face.picture
    property alias on: face.on
    property string name
    property string kind
    property alias controls: face.controls
    property bool chosen: false
    property bool pressed: false
    property real growth: 1
    property alias fadeTime: face.fadeTime
    property int nameSize: Math.round(Theme.tileTitle * growth)

    implicitWidth: Theme.size(96, 72)
    implicitHeight: Theme.size(122, 86)

    Rectangle {
        visible: root.chosen
        anchors.fill: parent
        anchors.margins: -6
        radius: face.radius + 6
        color: Theme.stage
        border { color: Theme.light; width: 4 }
    }
    Item {
        anchors.fill: parent
        // Only the painted picture and the lettering scale: rounded rectangles would leave hairlines.
        scale: root.pressed ? 0.93 : 1
        Behavior on scale { NumberAnimation { duration: Theme.pressTime } }

        Face {
            id: face
            anchors.fill: parent
            radius: Theme.tileRadius
            lip: Theme.tileLip
            headroom: Math.round(kindLine.visible ? kindLine.y + kindLine.height + Theme.size(6, 4) : Theme.size(36, 26) * root.growth)
            stringWidth: Theme.size(2.7, 2.2)
        }
        NameText {
            x: Theme.size(10, 8)
            y: Theme.size(6, 4)
            width: parent.width - 1.6 * x
            text: root.name
            largest: root.nameSize
            color: root.on ? Theme.text : Theme.soft
            maximumLineCount: root.category === "Amp" || kindLine.visible ? 1 : 2     // above its window
        }
        BodyText {
            id: kindLine
            visible: text !== ""
            x: Theme.size(10, 8)
            y: Theme.size(10, 6) + root.nameSize
            width: parent.width - 1.5 * x
            height: Math.max(2, lineCount) * lineHeight    // neighbours' windows begin on one line
            text: root.kind
            size: Math.round(Theme.size(13, 12) * root.growth)
            weight: Font.Medium
            color: root.category === "Amp" ? Theme.soft : face.enamel.pale
            lineHeightMode: Text.FixedHeight
            lineHeight: size + 2
            wrapMode: Text.Wrap
            maximumLineCount: 3
        }
    }
}
