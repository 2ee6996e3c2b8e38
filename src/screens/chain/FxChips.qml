import QtQuick
import QtQuick.Templates as T
import Voxari

// The chain folded to names, where a panel or the picker needs its room.
//   strip   the ChainStrip behind it
Item {
    id: root
    required property ChainStrip strip
    signal tapped(Item chip)
    signal changeWanted()

    height: Theme.size(72, 52)

    SignalString {
        x: -4
        anchors.verticalCenter: parent.verticalCenter
        height: thickness
        width: root.width + 4
    }
    Repeater {
        model: root.strip
        T.AbstractButton {
            id: chip
            required property int index
            required property string key
            required property string name
            required property string category
            required property bool on
            readonly property bool chosen: index === root.strip.current
            readonly property real step: (root.width - 2 * Theme.margin + gap) / root.strip.count
            readonly property real gap: Theme.size(11, 8)
            readonly property bool cased: category === "Amp" || face.figure.startsWith("cabinet")
            required property string figure

            x: Theme.margin + index * step
            width: step - gap
            height: Theme.size(54, 44)
            anchors.verticalCenter: parent.verticalCenter
            focusPolicy: Qt.TabFocus
            Accessible.name: name
            onClicked: chosen ? root.changeWanted() : root.tapped(this)
            onDoubleClicked: root.changeWanted()

            Face { id: face; visible: false; key: chip.key; category: chip.category; figure: chip.figure }
            background: Rectangle {
                radius: Theme.size(14, 11)
                color: !chip.on ? Theme.stage : chip.cased ? "#322B38" : face.enamel.ground
                border {
                    width: chip.chosen ? 4 : chip.on ? 0 : 2
                    color: chip.chosen ? Theme.light : face.enamel.ground
                }
            }
            contentItem: Item {
                TitleText {
                    anchors.centerIn: parent
                    width: chip.width - Theme.size(16, 10)
                    text: chip.name
                    size: Theme.size(16, 12)
                    color: chip.on ? Theme.text : Theme.soft
                    lineHeight: 0.85
                    horizontalAlignment: Text.AlignHCenter
                    wrapMode: Text.Wrap
                    maximumLineCount: 2
                    elide: Text.ElideRight
                }
            }
        }
    }
}
