import QtQuick
import Voxari

// Tabs, and below each a stack of pages. A guest has fewer tabs, and buttons to log in beside them.
Item {
    id: root
    readonly property CloudStack stack: stacks.children[navigation.selectedViewPage]
    readonly property bool showsTabs: !stack.coversTabs

    HarvoCloudNavigationViewController {
        id: navigation
        shown: root.visible
        onAccountChanged: Array.from(stacks.children).forEach((stack) => stack.clear())
    }
    CloudSaver { id: saving }

    Row {
        id: bar
        readonly property bool invites: !navigation.isMember && navigation.addressFault === ""
        readonly property int count: navigation.tabs.length + (!invites ? 0 : Sharing.social.isOffered ? 3 : 2)

        visible: root.showsTabs
        x: Theme.margin
        y: Theme.size(14, 6)
        width: root.width - 2 * x
        height: Theme.size(62, 47)
        spacing: Theme.cardGap

        component BarButton: PushButton {
            width: (bar.width - bar.spacing * (bar.count - 1)) / bar.count
            height: bar.height
            textSize: Math.min(Theme.size(20, 15), Math.floor(width / 7.5))    // "Downloaded" stays on one line
        }
        Repeater {
            model: navigation.tabs
            BarButton {
                required property var modelData
                text: modelData.text
                icon.name: modelData.icon
                on: modelData.id === navigation.selectedViewPage
                onClicked: on ? root.stack.popToFirst() : navigation.switchToId(modelData.id)
            }
        }
        BarButton { visible: bar.invites; look: "quiet"; text: "Log In"; icon.name: "person"; onClicked: CloudAccount.logIn() }
        BarButton { visible: bar.invites; look: "quiet"; text: "Sign Up"; icon.name: "plus"; onClicked: CloudAccount.signUp() }
        BarButton {
            visible: bar.invites && Sharing.social.isOffered
            look: "quiet"
            text: Sharing.social.buttonText
            onClicked: Sharing.social.login()
        }
    }
    Item {
        id: stacks
        x: Theme.margin
        y: root.showsTabs ? bar.y + bar.height + Theme.size(16, 6) : bar.y
        width: root.width - 2 * x
        height: root.height - y

        component Tab: CloudStack {
            required property int tab
            anchors.fill: parent
            visible: navigation.selectedViewPage === tab
            browser: navigation
            saver: saving
        }
        // In the order of their ids.
        Tab { tab: HarvoCloudNavigationViewController.Latest; first: "SharedPresetList.qml"; settings: ({ loadDataType: "Latest" }) }
        Tab { tab: HarvoCloudNavigationViewController.Featured; first: "FeaturedLists.qml" }
        Tab { tab: HarvoCloudNavigationViewController.Downloaded; first: "DownloadedPresets.qml" }
        Tab { tab: HarvoCloudNavigationViewController.Search; first: "CloudSearch.qml" }
        Tab { tab: HarvoCloudNavigationViewController.Popular; first: "SharedPresetList.qml"; settings: ({ loadDataType: "Popular" }) }
    }
}
