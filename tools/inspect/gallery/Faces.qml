import QtQuick
import Voxari

// A face for each kind of effect, at the places of the design's picture.
Rectangle {
    color: Theme.stage

    component Head: TitleText { size: 24; color: Theme.light }
    component Tiles: Item {
        id: group
        property string category
        property string title
        property var tiles
        width: 420; height: 200

        Head { x: 4; text: group.title; color: Theme.enamel(group.category).line }
        Repeater {
            model: group.tiles
            FaceTile {
                required property int index
                required property var modelData
                x: 84 * index; y: 32
                width: 76; height: 92
                nameSize: 14
                category: group.category
                key: modelData[0]; name: modelData[0]; figure: modelData[1]
            }
        }
        Repeater {
            model: ["deep", "ground", "mid", "form", "line"]
            Rectangle {
                required property int index
                required property string modelData
                x: 84 * index; y: 134
                width: 76; height: 62; radius: 10
                color: Theme.enamel(group.category)[modelData]
                BodyText {
                    anchors.centerIn: parent
                    text: parent.modelData
                    size: 14
                    color: parent.modelData === "line" ? Theme.ink : Theme.text
                }
            }
        }
    }

    Tiles { x: 14; y: 12; category: "NG"; title: "Dynamics"; tiles: [["Quiet Gate", "gate"], ["Slow Press", "compressor"], ["Even Hand", "compressor"], ["Still Gate", "gate"], ["Boost", "boost"]] }
    Tiles { x: 436; y: 12; category: "FILT"; title: "Filter"; tiles: [["Open EQ", "equaliser"], ["Amber Wah", "wah"], ["Low Shelf", "equaliser"], ["Open Mouth", "wah"], ["Copper Filter", "equaliser"]] }
    Tiles { x: 858; y: 12; category: "STOMP"; title: "Drive"; tiles: [["Late Sun", "overdrive"], ["Hard Clip", "distortion"], ["Round Fuzz", "fuzz"], ["Bright Push", "boost"], ["Half Lit", "overdrive"]] }
    Tiles { x: 14; y: 244; category: "MOD"; title: "Modulation"; tiles: [["Wide Chorus", "chorus"], ["Wing Flange", "flanger"], ["Slow Phase", "phaser"], ["Pulse", "tremolo"], ["Turning Horn", "rotary"]] }
    Tiles { x: 436; y: 244; category: "DLY"; title: "Delay"; tiles: [["Tape Echo", "delay"], ["Ping Echo", "ping pong"], ["Octave Up", "octave stack"], ["Blue Echo", "ping pong"], ["Far Echo", "delay"]] }
    Tiles { x: 858; y: 244; category: "RVB"; title: "Reverb"; tiles: [["Deep Hall", "hall"], ["Coil", "spring"], ["Steel Plate", "plate"], ["Small Room", "room"], ["Old Chapel", "plate"]] }

    Head { x: 18; y: 476; text: "Amplifiers: light behind slats" }
    Repeater {
        model: ["Slow River", "Back Room", "Sea Wall", "Night Ferry", "Night Harbour", "Low Tide"]
        FaceTile {
            required property int index
            required property string modelData
            x: 14 + 210 * index; y: 510
            width: 200; height: 130
            category: "Amp"; figure: "crunch"; key: modelData; name: modelData
        }
    }
    Head { x: 18; y: 658; text: "Cabinets: stage light only" }
    Repeater {
        model: [["Closed One", 1], ["Open Two", 2], ["Tall Four", 4]]
        FaceTile {
            required property int index
            required property var modelData
            x: 14 + 138 * index; y: 690
            width: 128; height: 100
            category: "FILT"; figure: "cabinet " + modelData[1]; key: modelData[0]; name: modelData[0]
        }
    }
    Head { x: 440; y: 658; text: "Rack units: more than eight controls" }
    Repeater {
        model: [["Eight Heads", "DLY", "delay"], ["Ten Bands", "FILT", "equaliser"], ["Steel Plate", "RVB", "plate"], ["Four Hands", "NG", "compressor"]]
        FaceTile {
            required property int index
            required property var modelData
            x: 436 + 210 * index; y: 690
            width: 200; height: 100
            key: modelData[0]; name: modelData[0]; category: modelData[1]; figure: modelData[2]
        }
    }
}
