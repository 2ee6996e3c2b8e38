import QtQuick
import Voxari

// Names the interval of a pitch pedal, or the pair of them in harmony.
//   value     of the type knob: 0 to 0.9 in steps of a tenth
//   harmony   two voices; else one, "SHIFTER"
//   entries   of that knob
Rectangle {
    id: root
    property real value: 0
    property bool harmony: false
    property int entries: 9

    readonly property int type: Math.max(0, Math.min(entries - 1, Math.round(value * 10)))
    readonly property var shifted: ["▲2OCT", "▲OCT", "▲5TH", "▲4TH", "▲2ND", "▼4TH", "▼5TH", "▼OCT", "▼2OCT", "▼3OCT"]
    readonly property var pairs: [["▼OCT", "▲OCT"], ["▼5TH", "▼4TH"], ["▼4TH", "▼3RD"], ["▲5TH", "▲7TH"],
                                  ["▲5TH", "▲6TH"], ["▲4TH", "▲5TH"], ["▲3RD", "▲4TH"], ["▲3RD", "▲3RD"],
                                  ["▲2ND", "▲3RD"]]
    readonly property var texts: harmony ? pairs[Math.min(8, type)] : [shifted[type]]

    implicitWidth: Theme.size(220, 160)
    implicitHeight: Theme.size(76, 56)
    radius: Theme.chipRadius
    color: "#08070A"
    border { color: Theme.rule; width: 1 }

    BodyText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: Theme.size(8, 5)
        text: root.harmony ? "HARMONY" : "SHIFTER"
        size: Theme.tinyText
        color: Theme.soft
    }
    Row {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; bottomMargin: Theme.size(10, 6) }
        Repeater {
            model: root.texts
            BodyText {
                required property int index
                required property string modelData
                width: root.width / root.texts.length
                horizontalAlignment: Text.AlignHCenter
                leftPadding: 3
                rightPadding: 3
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 9
                text: modelData
                size: Theme.valueText
                weight: Font.Bold
                color: index === 0 && root.harmony ? Theme.enamel("MOD").line : Theme.light
            }
        }
    }
}
