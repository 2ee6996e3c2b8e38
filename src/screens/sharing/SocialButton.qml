import QtQuick
import Voxari

// Starts the social log-in. It isn't there while no provider is set.
PushButton {
    objectName: "socialLogIn"
    visible: Sharing.social.isOffered
    text: Sharing.social.buttonText
    onClicked: Sharing.social.login()
}
