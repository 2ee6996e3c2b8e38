import QtQuick
import Voxari

// The panel of the selected effect, made from its parameters.
//   panel   the EffectPanel behind it
Item {
    id: root
    required property EffectPanel panel
    property int page: 0
    property string nameFont: Theme.titleFont
    readonly property alias heading: heading      // name and kind
    readonly property alias kindLine: kindLine

    readonly property bool isRack: panel.form === EffectPanel.Rack
    readonly property bool isAmp: panel.category === "Amp" || panel.figure.startsWith("cabinet")
    readonly property real column: isRack ? Theme.size(214, 150) : Theme.size(300, 176)
    readonly property real switchX: isRack ? (column - footSwitch.width) / 2 : Theme.size(25, 12)
    readonly property real stringY: height - Theme.panelLip - Theme.size(87, 38)
    // Past the foot switch the string is the effect's own; what has no room for it passes it on.
    readonly property bool hasString: !isRack && !isAmp && !panel.tall

    Connections {
        target: root.panel
        function onEffectChanged() { root.page = 0 }
    }

    Rectangle {
        visible: root.isRack
        anchors { fill: parent; bottomMargin: Theme.panelLip }
        radius: Theme.panelRadius
        color: Theme.floor
        border { color: Theme.edge; width: 1 }
    }
    Face {
        id: face
        width: root.isRack ? root.column : parent.width
        height: parent.height
        key: root.panel.key
        category: root.panel.category
        figure: root.panel.figure
        picture: root.panel.picture
        form: Face.Panel
        on: root.panel.on
        radius: Theme.panelRadius
        lip: Theme.panelLip
        stringY: root.isRack ? Math.round((heading.end + footSwitch.y) / 2) : root.stringY
        stringFrom: root.isRack ? 0 : Theme.size(147, 84)
        stringWidth: root.hasString || root.isRack ? Theme.size(4, 3) : 0
        amplitude: root.isRack ? Math.max(10, Math.min(56, (footSwitch.y - heading.end) / 2 - 6)) : Theme.size(63, 20)
    }
    Face {
        visible: root.isAmp
        x: root.isRack ? Theme.size(14, 8) : Theme.size(300, 176)
        y: root.isRack ? footSwitch.y - height - Theme.size(10, 6) : Theme.size(18, 10)
        width: (root.isRack ? root.column : parent.width) - x - Theme.size(root.isRack ? 14 : 18, root.isRack ? 8 : 10)
        height: root.isRack ? Theme.size(110, 60) : Theme.size(186, 74)
        key: root.panel.key
        category: root.panel.category
        figure: root.panel.figure
        picture: root.panel.picture
        form: Face.Window
        on: root.panel.on
        radius: Theme.size(16, 12)
    }

    Rectangle {
        y: root.stringY - height / 2
        width: root.switchX
        height: Theme.size(4, 3)
        color: Theme.light
    }

    Column {
        id: heading
        readonly property real end: y + height
        x: root.isRack ? Theme.size(26, 14) : Theme.size(34, 18)
        y: root.isRack ? Theme.size(24, 8) : Theme.size(26, 10)
        width: root.column - x - Theme.size(8, 4)
        spacing: Theme.size(6, 2)

        TitleText {
            width: parent.width
            text: root.panel.name
            font.family: root.nameFont
            size: root.isRack ? Theme.size(40, 24) : Theme.panelTitle
            wrapMode: Text.Wrap
            maximumLineCount: 2
            lineHeight: 0.9
            elide: Text.ElideRight
        }
        BodyText {
            id: kindLine
            x: 1
            width: parent.width
            text: root.panel.kind
            size: Theme.labelText
            weight: Font.Medium
            color: root.isAmp ? Theme.soft : root.panel.on ? face.enamel.pale : face.enamel.line
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
        }
    }
    FootSwitch {
        id: footSwitch
        x: root.switchX
        y: root.stringY - height / 2 + Theme.size(1, 0)
        on: root.panel.on
        plateColor: !root.panel.on ? Theme.floor : root.isAmp ? "#2B2632" : face.enamel.ground
        onClicked: root.panel.toggle()
    }

    Repeater {
        id: controls
        model: root.panel
        PanelControl {
            z: 1
            panel: root.panel
            shownPage: root.page
            live: root.panel.on && model.awake
            enamel: face.enamel
            arcColor: root.isRack || root.isAmp ? face.enamel.line : Theme.light
            capColor: root.isRack ? Theme.riser : root.isAmp ? face.enamel.mid : Theme.ink
        }
    }

    Repeater {
        model: root.panel.cards
        Rectangle {
            id: card
            required property var modelData
            readonly property bool live: controls.count > 0 && (controls.itemAt(modelData.member)?.model.awake ?? true)
            visible: modelData.page === root.page
            x: modelData.place.x; y: modelData.place.y
            width: modelData.place.width; height: modelData.place.height
            radius: Theme.size(16, 12)
            color: live ? Theme.riser : "#1F1B26"
            BodyText {
                x: Theme.size(14, 10)
                y: Theme.size(15, 11)
                text: card.modelData.title
                size: Theme.labelText
                color: card.live ? Theme.text : Theme.soft
            }
        }
    }
    Column {
        visible: root.panel.pages > 1
        anchors { right: parent.right; rightMargin: Theme.size(8, 4); verticalCenter: parent.verticalCenter }
        spacing: Theme.gap3
        PushButton {
            width: Theme.size(56, 48); height: Theme.size(72, 56)
            icon.name: "left"
            enabled: root.page > 0
            onClicked: --root.page
        }
        BodyText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: (root.page + 1) + "/" + root.panel.pages
            size: Theme.tinyText
            color: Theme.soft
        }
        PushButton {
            width: Theme.size(56, 48); height: Theme.size(72, 56)
            icon.name: "right"
            enabled: root.page < root.panel.pages - 1
            onClicked: ++root.page
        }
    }
}
