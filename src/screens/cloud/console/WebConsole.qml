import QtQuick
import Voxari

// Cloud as web pages, with what the program shows above them.
Item {
    id: root
    property alias controller: controller
    readonly property Item view: page.item

    HarvoCloudWebViewController {
        id: controller
        device: !Theme.compact ? "ipad" : root.width > 800 ? "iphone-widden" : "iphone"
        isFocusing: root.visible
        onPageWanted: (url) => {
            page.source = ""
            // By its file: naming its type would load WebEngine with the other screens.
            page.setSource("ConsoleWebView.qml", { controller, page: url })
        }
        onStatementWanted: (script) => page.item?.runJavaScript("window.Loftwave && " + script)
        onSlotWanted: if (root.visible) picker.open()
        onStored: Dialogs.note("Completed")
        onAlert: (title, text) => Dialogs.alert(title, text)
    }
    // "Loading" is drawn first: WebEngine holds the main thread while it starts.
    Timer {
        id: firstFrame
        interval: 50
        running: true
        onTriggered: controller.start()
    }

    Loader {
        id: page
        anchors.fill: parent
        opacity: controller.isReady ? 1 : 0
        enabled: controller.isReady
    }
    Rectangle {
        visible: controller.isLoading || firstFrame.running
        anchors.centerIn: parent
        width: 220
        height: 80
        radius: 20
        color: Theme.riser
        border { color: Theme.edge; width: 1 }

        TitleText {
            anchors.centerIn: parent
            text: "Loading"
            size: Theme.size(26, 20)
        }
    }
    Column {
        visible: controller.hasGivenUp
        anchors.centerIn: parent
        width: Math.min(520, parent.width - 2 * Theme.margin)
        spacing: Theme.gap5

        BodyText {
            width: parent.width
            text: "The web pages did not start. Try again, or switch off \"Show Cloud as web pages\" in Settings, Account."
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
        }
        PushButton {
            anchors.horizontalCenter: parent.horizontalCenter
            look: "next"
            text: "Try again"
            onClicked: controller.start()
        }
    }
    BankPicker {
        id: picker
        x: parent ? Math.round((parent.width - width) / 2) : 0
        y: parent ? Math.round((parent.height - height) / 2) : 0
        placesToo: true
        onPlacePicked: (slot, bank) => controller.presetSelected(slot, bank)
    }
}
