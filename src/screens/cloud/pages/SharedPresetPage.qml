import QtQuick
import Voxari

// One shared preset, which is heard from the moment the page opens.
CloudSheet {
    id: root
    required property string presetId
    property bool needScrollToEnd: false

    function send() {
        root.forceActiveFocus()
        detail.sendComment()
    }

    coversTabs: true
    title: detail.title
    Component.onCompleted: detail.open(presetId)
    actions: [
        BodyText { visible: detail.isLoading; height: parent.height; verticalAlignment: Text.AlignVCenter; text: "Loading…"; color: Theme.soft },
        LikeButton { visible: root.browser.isMember; height: parent.height; on: detail.isLiked; onClicked: detail.like() },
        SaveToButton { visible: root.browser.isMember; height: parent.height; onClicked: root.stack.saver.ask(this, root.presetId, true) }
    ]

    HarvoCloudDetailViewController {
        id: detail
        shown: root.visible
        onCommented: root.needScrollToEnd = true
        onRendered: if (root.needScrollToEnd) {
            root.needScrollToEnd = false
            Qt.callLater(view.toEnd)
        }
    }
    CloudPageView {
        id: view
        anchors { fill: parent; bottomMargin: Theme.size(14, 6) + (bar.visible ? bar.height + Theme.cardGap : 0) }
        page: detail
        onLinkTapped: (link) => root.stack.openProfile(detail.userOf(link))
    }
    Row {
        id: bar
        visible: detail.canComment
        enabled: !detail.isSending
        y: view.height + Theme.cardGap
        height: comment.height
        spacing: Theme.cardGap

        CloudPicture {
            id: own
            width: bar.height
            height: bar.height
            radius: Theme.size(14, 11)
            address: detail.ownPicture
            name: detail.ownName
        }
        TextEntry {
            id: comment
            width: root.width - own.width - bar.spacing - (sendButton.visible ? sendButton.width + bar.spacing : 0)
            placeholderText: "Write a comment"
            text: detail.draft
            onTextChanged: detail.draft = text
            maximumLength: 4000
            onActiveFocusChanged: if (activeFocus) view.toEnd()
            onAccepted: root.send()
        }
        PushButton {
            id: sendButton
            visible: comment.displayText !== ""
            height: bar.height
            look: "next"
            text: "Send"
            onClicked: root.send()
        }
    }
}
