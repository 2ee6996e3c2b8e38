import QtQuick
import QtQuick.Templates as T
import Voxari

// All effects that may stand in the chosen place. A tap puts one there and leaves the others at
// hand, to compare them by ear; a double tap or the cross ends it.
//   picker   the FxPicker behind it
Rectangle {
    id: root
    required property FxPicker picker
    signal finished()

    color: Theme.floor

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
                    border { color: Theme.light; width: category.chosen ? Theme.size(3, 3) : 0 }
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
        Accessible.name: "Close"
        onClicked: root.finished()
    }

    GridView {
        id: tiles
        readonly property int rows: Theme.size(3, 2)
        readonly property real gap: Theme.size(14, 9)

        x: Theme.size(22, 16)
        y: Theme.size(108, 70)
        width: parent.width - x
        height: parent.height - y
        topMargin: 6
        flow: GridView.FlowTopToBottom
        cellWidth: Theme.size(150, 112) + gap
        cellHeight: (height - Theme.size(14, 8)) / rows
        cacheBuffer: cellWidth
        boundsBehavior: Flickable.StopAtBounds
        model: root.picker
        Component.onCompleted: positionViewAtIndex(root.picker.current, GridView.Contain)

        // Column by column: a face is painted when it appears.
        populate: Transition {
            id: entry
            SequentialAnimation {
                PropertyAction { properties: "ready"; value: false }
                PauseAnimation { duration: 62 * Math.max(0, Math.floor((entry.ViewTransition.destination.x - tiles.contentX) / tiles.cellWidth)) }
                PropertyAction { properties: "ready"; value: true }
                NumberAnimation { properties: "opacity"; from: 0; to: 1; duration: 125 }
            }
        }

        delegate: T.AbstractButton {
            id: tile
            required property int index
            required property var model
            property bool ready: true

            width: tiles.cellWidth - tiles.gap
            height: tiles.cellHeight - tiles.gap
            focusPolicy: Qt.TabFocus
            Accessible.name: model.name
            onClicked: root.picker.pick(index)
            onDoubleClicked: root.finished()

            contentItem: Loader {
                active: tile.ready
                sourceComponent: FaceTile {
                    key: tile.model.key
                    name: tile.model.name
                    category: tile.model.category
                    figure: tile.model.figure
                    picture: tile.model.picture
                    controls: tile.model.controls
                    nameSize: Theme.size(20, 15)
                    chosen: tile.index === root.picker.current
                    pressed: tile.pressed
                }
            }
        }
    }
}
