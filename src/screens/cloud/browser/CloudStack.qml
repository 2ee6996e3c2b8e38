import QtQuick
import Voxari

// The pages of one tab, of which the last is shown. Each is a CloudSheet.
//   first, settings   the file and properties of the lowest, which is made when it is first shown
//   browser, saver    for the pages to use
Item {
    id: root
    required property HarvoCloudNavigationViewController browser
    required property CloudSaver saver
    required property string first
    property var settings: ({})
    property var pages: []
    readonly property Item current: pages[pages.length - 1] ?? null
    readonly property bool coversTabs: current?.coversTabs ?? false
    readonly property bool isWanted: visible && browser.shown

    function push(file, properties) {
        const page = Qt.createComponent(file).createObject(root, Object.assign({ stack: root }, properties))
        pages = pages.concat(page)
    }
    function keep(count) {
        const leaving = pages.slice(count)
        pages = pages.slice(0, count)
        for (const page of leaving) page.destroy()
    }
    function pop() { if (pages.length > 1) keep(pages.length - 1) }
    function popToFirst() { keep(1) }
    function clear() {
        keep(0)
        Qt.callLater(begin)
    }
    function begin() { if (isWanted && pages.length === 0) push(first, settings) }

    function openList(title, loadDataType, loadDataArgument) { push("SharedPresetList.qml", { title, loadDataType, loadDataArgument }) }
    function openPreset(presetId) { push("SharedPresetPage.qml", { presetId }) }
    function openProfile(user) { push("UserProfilePage.qml", { user }) }

    onIsWantedChanged: Qt.callLater(begin)
    Component.onCompleted: Qt.callLater(begin)
}
