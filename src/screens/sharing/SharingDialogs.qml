import QtQuick
import Voxari

// Leads the player through the social log-in and the upload of a loop, on whichever screen he is.
Item {
    id: root
    readonly property int stage: Sharing.social.stage
    readonly property bool wantsUpload: Sharing.upload.stage !== AudioUpload.Closed
    property var wait: null

    onWantsUploadChanged: if (wantsUpload) uploadDialog.createObject(root).open()
    onStageChanged: {
        if (wait) wait.close()
        wait = null
        if (stage === SocialLogIn.Idle) return
        const inBrowser = stage === SocialLogIn.InBrowser
        wait = Dialogs.progress(inBrowser ? Sharing.social.buttonText : "Connecting", () => Sharing.social.cancel(),
                                inBrowser ? "Please go on in your browser." : "")
    }

    Connections {
        target: Sharing.social
        function onNoted(text) { Dialogs.note(text) }
        function onFailed(title, text) { Dialogs.alert(title, text) }
    }
    Component {
        id: uploadDialog
        UploadDialog {}
    }
}
