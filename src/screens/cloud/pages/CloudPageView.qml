import QtQuick
import Voxari

// The rich text of a CloudPage on a card that scrolls. It follows no link by itself.
//   page
//   portrait   the side of the page's large picture
//   linkTapped(link), toEnd()
Rectangle {
    id: root
    required property var page
    property int portrait: Theme.size(180, 104)
    signal linkTapped(string link)

    function toEnd() { scroller.contentY = Math.max(0, scroller.contentHeight - scroller.height) }
    // A line of text is lower than a finger.
    function linkNear(x, y) {
        for (const dy of [0, -7, 7, -14, 14]) {
            for (const dx of [0, -8, 8]) {
                const link = words.linkAt(x + dx, y + dy)
                if (link !== "") return link
            }
        }
        return ""
    }

    radius: Theme.size(22, 14)
    color: Theme.floor

    Binding {
        target: root.page
        property: "look"
        value: ({
            light: String(Theme.light), soft: String(Theme.soft), titleFont: Theme.titleFont,
            title: Theme.panelTitle, head: Theme.size(24, 18), small: Theme.smallText,
            gap: Theme.gap3, touch: Theme.touch,
            portrait: root.portrait, portraitColumn: root.portrait + Theme.gap5,
            avatar: Theme.touch, avatarColumn: Theme.touch + Theme.gap4
        })
    }
    Flickable {
        id: scroller
        anchors { fill: parent; topMargin: Theme.gap2; bottomMargin: Theme.gap2 }
        contentHeight: words.height + 2 * words.y
        boundsBehavior: Flickable.StopAtBounds
        clip: true

        BodyText {
            id: words
            x: Theme.gap5
            y: Theme.gap4
            width: scroller.width - 2 * x
            textFormat: Text.RichText
            text: root.page.html
            size: Theme.size(19, 15)
            weight: Font.Medium
            wrapMode: Text.Wrap
        }
        MouseArea {
            anchors.fill: parent
            onClicked: (mouse) => {
                const link = root.linkNear(mouse.x - words.x, mouse.y - words.y)
                if (link !== "") root.linkTapped(link)
            }
        }
    }
}
