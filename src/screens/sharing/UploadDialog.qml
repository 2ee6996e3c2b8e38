import QtQuick
import Voxari

// Uploads a loop: the form, the wait for the browser, the progress, and at the end the link.
DialogBox {
    id: root
    readonly property AudioUpload upload: Sharing.upload
    readonly property int stage: upload.stage
    property bool isPublic: false
    property bool isCopied: false
    readonly property string warning: !upload.isHomeMade ? "" :
        "\n\nA browser first warns of the service, whose certificate is home-made: choose \"Advanced\" there, and go on."

    objectName: "uploadDialog"
    staysOpen: true
    title: ({
        [AudioUpload.InBrowser]: "Log in",
        [AudioUpload.Uploading]: "Uploading",
        [AudioUpload.Uploaded]: "Uploaded"
    })[stage] ?? "Upload"
    text: ({
        [AudioUpload.InBrowser]: "Please go on in your browser." + warning,
        [AudioUpload.Uploading]: upload.title,
        [AudioUpload.Uploaded]: upload.link + warning
    })[stage] ?? upload.failure
    fraction: stage === AudioUpload.InBrowser || stage === AudioUpload.Uploading ? upload.fraction : NaN
    buttons: ({
        [AudioUpload.Form]: [{ text: "Cancel" }, { text: upload.offersPlain ? "Use http://" : "Upload", look: "next" }],
        [AudioUpload.Uploaded]: [{ text: "Close" }, { text: isCopied ? "Copied" : "Copy link", look: "next" }]
    })[stage] ?? [{ text: "Cancel" }]

    onStageChanged: {
        if (stage === AudioUpload.Closed) close()
        else contentItem.forceActiveFocus()
    }
    onAnswered: (index) => {
        if (stage === AudioUpload.Closed) return
        if (index !== 1) return upload.cancel()
        if (stage === AudioUpload.Uploaded) return isCopied = Sharing.copyLink()
        Qt.inputMethod.commit()
        upload.upload(name.text, isPublic)
    }
    onClosed: destroy()

    content: Column {
        enabled: root.stage === AudioUpload.Form
        width: parent.width
        spacing: Theme.gap3

        TextEntry {
            id: name
            width: parent.width
            text: root.upload.title
            maximumLength: 200
            placeholderText: "Title"
        }
        ChoiceRow {
            width: parent.width
            raised: true
            texts: ["Private", "Public"]
            currentIndex: root.isPublic ? 1 : 0
            onPicked: (index) => root.isPublic = index === 1
        }
        BodyText {
            width: parent.width
            text: root.isPublic ? "Everyone who reaches the service can listen."
                                : "Only those who get the link from you can listen."
            color: Theme.soft
            wrapMode: Text.Wrap
        }
    }
}
