import QtQuick
import Voxari

// The lists that the service features: the first six as large pictures, the others as rows.
CloudSheet {
    id: root
    readonly property var lists: featured.featuredListArray
    readonly property int pictures: Math.min(6, lists.length)

    function open(list) { stack.openList(list.title, "FeaturedList", list.id) }

    HarvoCloudFeaturedPresetCategoryTableViewController { id: featured; shown: root.visible }
    CloudIntro {
        id: intro
        visible: root.browser.showsIntro
        width: parent.width
        onClosed: root.browser.hideIntroView()
    }
    CloudListView {
        id: table
        anchors { fill: parent; topMargin: intro.visible ? intro.height + Theme.cardGap : 0 }
        list: featured
        browser: root.browser
        onEndReached: if (featured.hasFailed) featured.loadData()
        model: root.pictures === 0 ? 0 : 1 + root.lists.length - root.pictures
        delegate: Loader {
            required property int index
            width: table.width
            sourceComponent: index === 0 ? pictureRow : plainRow
        }
    }
    Component {
        id: pictureRow
        Grid {
            id: grid
            // What comes below peeks in.
            readonly property real room: table.height - Theme.size(14, 6) - (root.lists.length > 6 ? Theme.size(60, 36) : 0)

            columns: 3
            spacing: Theme.cardGap
            Repeater {
                model: root.lists.slice(0, 6)
                CloudTileCard {
                    required property var modelData
                    width: (table.width - 2 * grid.spacing) / 3
                    height: Math.floor(Math.min(0.75 * width, (grid.room - grid.spacing) / 2))
                    view: table.view
                    isTall: true
                    text: modelData.title
                    picture: modelData.picture
                    onClicked: root.open(modelData)
                }
            }
        }
    }
    Component {
        id: plainRow
        CloudTileCard {
            readonly property var list: root.lists[(parent?.index ?? 0) + 5]
            height: Theme.size(84, 60)
            view: table.view
            text: list?.title ?? ""
            picture: list?.picture ?? ""
            onClicked: root.open(list)
        }
    }
}
