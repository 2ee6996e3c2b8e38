import QtQuick
import Voxari

// A list from the service. A pull beyond its top loads it anew, and where it has no rows it says why.
//   list             the CloudList behind it
//   browser          knows whether the service is there
//   model, delegate  as in ListView
//   endReached()     also when the player wants what has failed to be tried again
Item {
    id: root
    required property var list
    required property HarvoCloudNavigationViewController browser
    property alias model: rows.model
    property alias delegate: rows.delegate
    readonly property alias view: rows
    readonly property real pull: Math.max(0, -rows.verticalOvershoot)
    readonly property real enough: Theme.size(72, 56)
    readonly property bool isBare: browser.isReachable && rows.count === 0 && !list.isLoading
    property bool isRefreshing: false
    signal endReached()

    component Line: BodyText {
        width: root.width
        horizontalAlignment: Text.AlignHCenter
        color: Theme.soft
    }

    Item {
        width: parent.width
        height: root.pull
        visible: root.pull > 0
        clip: true

        Column {
            y: parent.height - (root.enough + height) / 2
            Line {
                text: root.list.isLoading ? "Loading…" : root.pull >= root.enough ? "Release to refresh" : "Pull down to refresh"
                color: root.pull >= root.enough ? Theme.light : Theme.text
            }
            Line { text: "Last updated: " + Qt.formatTime(root.list.lastUpdatedDate, "hh:mm"); size: Theme.tinyText }
        }
    }
    ListView {
        id: rows
        anchors.fill: parent
        visible: root.browser.isReachable
        clip: true
        spacing: Theme.cardGap
        boundsBehavior: Flickable.DragOverBounds
        keyNavigationEnabled: false
        onDragEnded: if (root.pull >= root.enough) {
            root.list.loadData()
            root.isRefreshing = root.list.isLoading
        }
        // Not after a failure: the footer's own changes would ask again and again.
        onAtYEndChanged: if (atYEnd && count > 0 && !root.list.hasFailed) Qt.callLater(root.endReached)
        footer: Line {
            height: again.visible ? again.height + 2 * Theme.cardGap : text === "" ? Theme.size(14, 6) : 44
            verticalAlignment: Text.AlignVCenter
            text: root.list.isLoading ? "Loading…" : ""

            PushButton {
                id: again
                visible: root.list.hasFailed && rows.count > 0
                anchors.centerIn: parent
                look: "next"
                text: "Try again"
                onClicked: root.endReached()
            }
        }
    }
    Connections {
        target: root.list
        function onChanged() { if (!root.list.isLoading) root.isRefreshing = false }
    }
    Rectangle {
        visible: root.isRefreshing && root.pull === 0 && rows.count > 0
        anchors.horizontalCenter: parent.horizontalCenter
        width: Theme.size(160, 120)
        height: Theme.size(40, 32)
        radius: Theme.chipRadius
        color: Theme.edge

        BodyText { anchors.centerIn: parent; text: "Loading…" }
    }
    CloudNotice {
        visible: root.browser.addressFault !== ""
        title: root.browser.host === "" ? "No service is set" : "The address of the service can't be used"
        text: root.browser.host !== "" ? root.browser.addressFault
            : "Players share presets through a service, such as one that your band runs. Enter its address in Settings, Account."
        action: "Set the address"
        onActed: CloudAccount.showSettings()
    }
    CloudNotice {
        visible: root.browser.addressFault === "" && !root.browser.isReachable
        icon: "plug"
        title: "No connection"
        text: root.browser.host + " can't be reached. Voxari keeps trying. What you have downloaded is still here."
    }
    CloudNotice {
        visible: root.isBare && root.list.hasFailed
        title: "No list came from the service"
        text: root.list.connectionFault || "Check its address in Settings, Account."
        action: root.list.offersPlain ? "Use http://" : "Try again"
        onActed: root.list.offersPlain ? CloudAccount.usePlainAddress() : root.list.loadData()
    }
    CloudNotice {
        visible: root.isBare && !root.list.hasFailed
        icon: "search"
        title: "No results"
    }
}
