import QtQuick
import Voxari

// A short chain on its string, as a picture for the tutorial. It fills its page's middle.
//   lifted   the place of the tile that is switched off, or -1
//   chosen   the place of the tile that is talked about, or -1
//   ways     where a finger drags that tile: directions of the pick, in degrees
Item {
    id: root
    property int lifted: -1
    property int chosen: -1
    property var ways: []
    readonly property real unit: height / 100

    anchors.fill: parent

    Rectangle {
        y: Math.round((38 + 0.72 * 56) * root.unit - height / 2)
        width: parent.width
        height: 3
        color: Theme.light
    }
    Repeater {
        model: [
            { key: "Noisegate", name: "Gate", category: "NG", figure: "gate", x: 16, wide: 46 },
            { key: "Ulvo2.TS9", name: "Drive", category: "STOMP", figure: "overdrive", x: 80, wide: 46 },
            { key: "Plexi", name: "Amp", category: "Amp", figure: "crunch", x: 144, wide: 60 },
            { key: "Ulvo2.Delay", name: "Delay", category: "DLY", figure: "delay", x: 214, wide: 46 },
            { key: "FreeVerb", name: "Reverb", category: "RVB", figure: "hall", x: 270, wide: 46 },
        ]
        FaceTile {
            id: tile
            required property int index
            required property var modelData

            x: Math.round(modelData.x * root.unit)
            y: Math.round((on ? 38 : 16) * root.unit)
            width: Math.round(modelData.wide * root.unit)
            height: Math.round(56 * root.unit)
            key: modelData.key
            name: modelData.name
            category: modelData.category
            figure: modelData.figure
            nameSize: Math.max(Theme.tileTitle, Math.round(8 * root.unit))
            on: index !== root.lifted
            chosen: index === root.chosen

            Repeater {
                model: tile.chosen ? root.ways : []
                Pick {
                    required property int modelData
                    readonly property real angle: modelData * Math.PI / 180

                    x: (tile.width - width) / 2 + Math.sin(angle) * (tile.width / 2 + 10 * root.unit)
                    y: (tile.height - height) / 2 - Math.cos(angle) * (tile.height / 2 + 10 * root.unit)
                    width: 11 * root.unit
                    height: width
                    direction: modelData
                    color: Theme.light
                }
            }
        }
    }
}
