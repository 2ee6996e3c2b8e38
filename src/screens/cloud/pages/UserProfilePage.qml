import QtQuick
import Voxari

// A player of the service.
//   user   what is known of him so far
CloudSheet {
    id: root
    required property var user

    coversTabs: true
    title: profile.title
    Component.onCompleted: profile.open(user)

    HarvoCloudUserProfileViewController { id: profile; shown: root.visible }
    CloudPageView {
        anchors { fill: parent; bottomMargin: Theme.size(14, 6) }
        page: profile
        portrait: Theme.size(320, 220)
    }
}
