import QtQuick
import Voxari

// What the player must always see: the preset, what was touched last or is new, tempo and output.
Rectangle {
    id: root
    readonly property bool tight: !Theme.compact && width < 1110
    readonly property real nameX: slot.visible ? slot.x + slot.width + Theme.size(14, 9) : slot.x
    readonly property real newsEnd: (signs.visible ? signs.x : metronome.x) - Theme.gap2
    readonly property real newsRoom: newsEnd - Math.max(nameX, Math.min(touched.x, newsEnd - Theme.size(352, 214)))

    // Two lines for all but the shortest text, so that the preset's name keeps its room.
    function widthFor(metrics) {
        const one = metrics.advanceWidth + 2
        return Math.min(one, Math.max(Theme.size(160, 110), 0.6 * one))
    }

    color: Theme.floor

    ValueNews { onTurned: (label, text) => Touched.show(label, text) }
    Rectangle {
        id: slot
        visible: CurrentPreset.slot !== ""
        x: Theme.size(20, 12)
        anchors.verticalCenter: parent.verticalCenter
        width: Theme.size(50, 40)
        height: Theme.size(36, 30)
        radius: Theme.chipRadius
        color: Theme.light

        TitleText {
            anchors.centerIn: parent
            text: CurrentPreset.slot
            size: Theme.size(21, 17)
            color: Theme.ink
        }
    }
    TitleText {
        visible: width > Theme.size(90, 60)    // less would only show the start of a word
        x: root.nameX
        width: (news.visible ? news.x : wayBack.visible ? wayBack.x : Touched.label ? touched.x : signs.x) - x - Theme.gap3
        height: root.height
        verticalAlignment: Text.AlignVCenter
        text: CurrentPreset.name
        size: Theme.largeTitle
        // Long names go on two lines.
        wrapMode: Text.Wrap
        maximumLineCount: 2
        elide: Text.ElideRight
        fontSizeMode: Text.Fit
        minimumPixelSize: Theme.mediumTitle
    }
    NewsLine {
        id: news
        readonly property real beside: wayBack.visible ? wayBack.width + Theme.gap2 : 0
        x: root.newsEnd - beside - width
        width: Math.min(root.newsRoom, root.newsEnd - beside - root.nameX, root.widthFor(newsText))
        height: root.height
    }
    TextMetrics { id: newsText; font: news.font; text: News.line }
    PushButton {
        id: wayBack
        visible: News.offered !== "" && (news.visible || !touching.running)
        x: root.newsEnd - width
        width: Math.min(root.newsRoom, root.widthFor(offeredText) + iconSize + Theme.gap3 + 2 * Theme.gap2)
        height: root.height - 2 * Theme.gap1
        anchors.verticalCenter: parent.verticalCenter
        look: "quiet"
        icon.name: "undo"
        text: News.offered
        textSize: Theme.size(15, 12)
        onClicked: News.takeBack()
    }
    TextMetrics { id: offeredText; font { family: Theme.bodyFont; weight: Font.DemiBold; pixelSize: wayBack.textSize } text: News.offered }
    Timer { id: touching; interval: 4000 }
    Connections {
        target: Touched
        function onTextChanged() { Touched.text ? touching.restart() : touching.stop() }
    }
    Column {
        id: touched
        visible: !news.visible && !wayBack.visible
        x: Math.min(root.tight ? 300 : Theme.size(400, 252), signs.x - Theme.size(150, 100))
        width: signs.x - x - Theme.gap2
        anchors.verticalCenter: parent.verticalCenter

        BodyText {
            width: parent.width
            elide: Text.ElideRight
            text: Touched.label
            size: Theme.size(16, 13)
            color: Theme.soft
        }
        BodyText {
            width: parent.width
            height: Math.round(1.22 * size)
            verticalAlignment: Text.AlignVCenter
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
            elide: Text.ElideRight
            text: Touched.text
            size: Theme.size(24, 18)
            weight: Font.Bold
            color: Theme.light
        }
    }
    Row {    // of what is connected. In a small window, news has its room
        id: signs
        visible: !(Theme.compact && news.visible)
        anchors.verticalCenter: parent.verticalCenter
        anchors { right: metronome.left; rightMargin: width > 0 ? Theme.gap2 : 0 }
        spacing: Theme.gap2

        OtherProgramsSign {}
        AccessorySign {}
    }
    MetronomeChip {
        id: metronome
        showsBeats: !root.tight
        anchors.verticalCenter: parent.verticalCenter
        anchors { right: output.left; rightMargin: Theme.size(22, 12) }
    }
    OutputPanel {
        id: output
        anchors { right: parent.right; rightMargin: Theme.size(16, 26) }
        height: parent.height
    }
}
