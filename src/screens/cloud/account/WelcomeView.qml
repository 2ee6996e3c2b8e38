import QtQuick
import QtQuick.Layouts
import Voxari

// Offers to log in or sign up, when something needs an account.
AccountSheet {
    id: root

    full: false
    padding: Theme.gap5
    topPadding: padding
    onClosed: if (!CloudAccount.form) CloudAccount.dismissWelcomeView()

    component Way: PushButton {
        Layout.fillWidth: true
        raised: true
    }

    contentItem: ColumnLayout {
        spacing: Theme.cardGap

        TitleText {
            text: "Welcome"
            size: Theme.size(26, 20)
        }
        BodyText {
            Layout.preferredWidth: 420
            Layout.bottomMargin: Theme.gap2
            text: "With an account you share your presets, and like and comment on those of others."
            size: Theme.size(17, 15)
            weight: Font.Medium
            color: Theme.soft
            wrapMode: Text.Wrap
        }
        Way { text: "Log In"; look: "next"; onClicked: CloudAccount.logIn() }
        Way { text: "Sign Up"; onClicked: CloudAccount.signUp() }
        Way { visible: Sharing.social.isOffered; text: Sharing.social.buttonText; onClicked: Sharing.social.login() }
        Way { text: "Cancel"; look: "quiet"; onClicked: root.close() }
    }
}
