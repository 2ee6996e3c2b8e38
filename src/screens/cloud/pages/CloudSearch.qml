import QtQuick
import Voxari

// The categories to choose from; popular keywords while the player types; then what was found.
CloudSheet {
    id: root
    property bool hasSearched: false
    readonly property bool isEditing: field.activeFocus

    function search(keyword) {
        root.forceActiveFocus()
        field.text = keyword
        results.show("Search", keyword.trim())
        hasSearched = true
    }
    function cancel() {
        root.forceActiveFocus()
        field.clear()
        hasSearched = false
    }

    HarvoCloudSearchViewController { id: offers; shown: root.visible }
    Row {
        id: bar
        spacing: Theme.cardGap

        TextEntry {
            id: field
            width: root.width - (cancelButton.visible ? cancelButton.width + bar.spacing : 0)
            placeholderText: "Search by name, description or author"
            maximumLength: 200
            onAccepted: root.search(text)
        }
        PushButton {
            id: cancelButton
            visible: root.isEditing || root.hasSearched
            height: field.height
            focusPolicy: root.hasSearched ? Qt.TabFocus : Qt.NoFocus    // without the field's focus it would vanish
            text: "Cancel"
            onClicked: root.cancel()
        }
    }
    Item {
        id: area
        anchors { fill: parent; topMargin: bar.height + Theme.cardGap }

        Grid {
            id: categories
            visible: !root.isEditing && !root.hasSearched
            columns: 3
            spacing: Theme.cardGap

            Repeater {
                model: offers.categoryList
                CloudTileCard {
                    required property string modelData
                    width: (area.width - 2 * categories.spacing) / 3
                    height: Math.floor(Math.min(0.36 * width, (area.height - Theme.size(14, 6) - 3 * categories.spacing) / 4))
                    text: modelData
                    onClicked: root.stack.openList(text, "Category", text)
                }
            }
        }
        CloudPageView {
            anchors { fill: parent; bottomMargin: Theme.size(14, 6) }
            visible: root.isEditing
            page: offers
            onLinkTapped: (link) => root.search(offers.keywordOf(link))
        }
        SharedPresets {
            id: results
            anchors.fill: parent
            visible: !root.isEditing && root.hasSearched
            stack: root.stack
        }
    }
}
