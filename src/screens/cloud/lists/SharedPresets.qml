import QtQuick
import Voxari

// Rows of shared presets that go on as long as the service has more.
//   stack   where their pages open
//   show(loadDataType, loadDataArgument)
CloudListView {
    id: root
    required property var stack

    function show(loadDataType, loadDataArgument) { presets.show(loadDataType, loadDataArgument) }

    browser: stack.browser
    list: HarvoCloudSharedPresetTableViewController { id: presets; shown: root.visible }
    model: presets.rows
    onEndReached: presets.loadNextPageData()
    delegate: SharedPresetRow {
        required property int index

        width: root.width
        view: root.view
        canLike: root.browser.isMember
        onClicked: root.stack.openPreset(presetId)
        onAuthorTapped: root.stack.openProfile(author)
        onLiked: presets.like(presetId)
        onSaveTapped: (button) => root.stack.saver.ask(button, presetId, false)
        Component.onCompleted: if (index === root.view.count - 1) Qt.callLater(root.endReached)
    }
}
