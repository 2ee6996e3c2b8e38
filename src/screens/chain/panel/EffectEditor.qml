import QtQuick
import Voxari

// The panel of the selected effect, made from its parameters.
//   panel   the EffectPanel behind it
Item {
    id: root
    required property EffectPanel panel
    property int page: 0
    property string nameFont: Theme.titleFont
    property bool showsControls: true             // false: whoever builds on it lays them out
    property real aboveTreadle: 0                 // room that is kept free, for a display
    readonly property alias heading: heading      // name and kind
    readonly property alias kindLine: kindLine

    readonly property bool isRack: panel.form === EffectPanel.Rack
    readonly property bool isAmp: panel.hasWindow
    readonly property real column: isRack ? Theme.size(214, 150) : Theme.size(300, 176)
    readonly property real switchX: isRack ? (column - footSwitch.width) / 2 : Theme.size(25, 12)
    readonly property real stringY: panel.stringY
    // Between the heading and the foot switch, a rack unit shows its wave or its window.
    readonly property rect niche: Qt.rect(Theme.size(14, 8), heading.end + Theme.gap3, column - 2 * Theme.size(14, 8),
                                          footSwitch.y - heading.end - Theme.gap3 - Theme.gap2)
    // Past the foot switch the string is the effect's own; what has no room for it passes it on.
    readonly property real amplitude: isAmp ? 0 : !isRack ? panel.amplitude
                                    : niche.height < 24 ? 0 : Math.min(56, Math.floor(niche.height / 2.5))

    Connections {
        target: root.panel
        function onEffectChanged() { root.page = 0 }
        function onArranged() { root.page = Math.max(0, Math.min(root.page, root.panel.pages.length - 1)) }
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
        fadeTime: Theme.fadeTime
        stringY: root.isRack ? Math.round(root.niche.y + root.niche.height / 2) : root.stringY
        stringFrom: root.isRack ? 0 : footSwitch.x + footSwitch.width - 1
        stringWidth: root.amplitude > 0 ? Theme.size(4, 3) : 0
        amplitude: root.amplitude
    }
    Face {
        readonly property real nicheHeight: Math.min(root.niche.height, Theme.size(110, 60) * Theme.growth)
        readonly property rect place: !root.isRack ? root.panel.window
            : Qt.rect(root.niche.x, root.niche.y + root.niche.height - nicheHeight, root.niche.width, nicheHeight)
        visible: root.isAmp && place.height >= 30
        x: place.x; y: place.y
        width: place.width; height: place.height
        key: root.panel.key
        category: root.panel.category
        figure: root.panel.figure
        picture: root.panel.picture
        form: Face.Window
        on: root.panel.on
        radius: Theme.size(16, 12)
        fadeTime: Theme.fadeTime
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
        width: Math.min(root.column - Theme.size(8, 4), root.panel.controlsRoom.x) - x
        spacing: Theme.size(6, 2)

        NameText {
            width: parent.width
            room: footSwitch.y - heading.y - heading.spacing - kindLine.height - Theme.gap1
            text: root.panel.name
            family: root.nameFont
            largest: root.isRack ? Theme.size(40, 24) : Theme.panelTitle
            lineHeight: 0.9
        }
        BodyText {
            id: kindLine
            x: 1
            width: parent.width
            text: root.panel.note || root.panel.kind
            size: Theme.labelText
            weight: Font.Medium
            color: root.isAmp ? Theme.soft : root.panel.on ? face.enamel.pale : face.enamel.line
            wrapMode: Text.Wrap
            maximumLineCount: footSwitch.y - heading.y > 8 * size ? 3 : 2
            elide: Text.ElideRight
        }
    }
    FootSwitch {
        id: footSwitch
        x: root.switchX
        y: root.stringY - height / 2 + Theme.size(1, 0)
        size: root.panel.switchSize
        on: root.panel.on
        Accessible.name: root.panel.name + " switch"
        enabled: !root.panel.note
        plateColor: !root.panel.on ? Theme.floor : root.isAmp ? "#2B2632" : face.enamel.ground
        onClicked: root.panel.toggle()
    }

    Repeater {
        id: controls
        model: root.showsControls ? root.panel : null
        PanelControl {
            z: 1
            panel: root.panel
            shownPage: root.page
            headroom: model.control === EffectPanel.Treadle ? root.aboveTreadle : 0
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
            readonly property bool live: controls.count === 0 || (controls.itemAt(modelData.toggle)?.model.lit ?? true)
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
    Repeater {
        model: root.panel.meters
        PanelMeter {
            required property var modelData
            required property int index
            readonly property var reading: root.panel.readings[index]
            visible: modelData.page < 0 || modelData.page === root.page
            x: modelData.place.x; y: modelData.place.y
            width: modelData.place.width; height: modelData.place.height
            label: modelData.label
            level: reading?.level ?? 0
            valueText: reading?.text ?? ""
            live: root.panel.on
        }
    }
    PanelPages {
        anchors { fill: parent; leftMargin: root.column; bottomMargin: Theme.panelLip }
        names: root.showsControls ? root.panel.pages : []
        page: root.page
        onTurned: (page) => root.page = page
    }
}
