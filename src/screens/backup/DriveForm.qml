import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Voxari

// Asks for the account of a drive, and stays until the drive has accepted it. It is made for one
// question and goes with it, the password too.
//   address, user   what the fields begin with
//   isLinked        only the password is missing
T.Popup {
    id: root
    property alias address: addressField.text
    property alias user: userField.text
    property bool isLinked: false
    property bool waits: false
    property bool isAccepted: false
    property string refusal
    readonly property FocusReturn focusReturn: FocusReturn { within: root.parent }

    function submit() {
        if (waits || address.trim() === "") return
        waits = true
        refusal = ""
        Backup.link(address, user, passwordField.text)
    }

    parent: T.Overlay.overlay
    anchors.centerIn: parent
    modal: true
    dim: true
    focus: true
    padding: Theme.gap5
    closePolicy: T.Popup.CloseOnEscape
    width: Math.min(620, parent ? parent.width - 2 * Theme.margin : 620)
    height: page.implicitHeight + 2 * padding
    onAboutToShow: focusReturn.remember()
    onOpened: (address === "" ? addressField : passwordField).forceActiveFocus()
    onClosed: {
        focusReturn.giveBack()
        if (!isAccepted) Backup.cancel()
        destroy()
    }

    Connections {
        function onAccountAccepted() {
            root.isAccepted = true
            root.close()
        }
        function onAccountRefused(reason) {
            root.waits = false
            root.refusal = reason
        }

        target: Backup
    }

    component Field: TextEntry {
        Layout.fillWidth: true
        inputMethodHints: Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        activeFocusOnTab: true
        readOnly: parent.waits
    }

    T.Overlay.modal: Rectangle { color: "#99000000" }

    background: Rectangle {
        radius: 20
        color: Theme.riser
        border { color: Theme.edge; width: 1 }
    }
    contentItem: ColumnLayout {
        id: page
        spacing: Theme.gap4

        TitleText {
            text: root.isLinked ? "Password of the drive" : "Link a drive"
            size: Theme.size(26, 20)
        }
        GridLayout {
            readonly property bool waits: root.waits
            columns: 2
            columnSpacing: Theme.gap4
            rowSpacing: Theme.gap2

            BodyText { text: "Address" }
            Field {
                id: addressField
                placeholderText: "https://drive.example.org/dav"
                inputMethodHints: Qt.ImhUrlCharactersOnly | Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
                onAccepted: userField.forceActiveFocus()
            }
            BodyText { text: "User name" }
            Field {
                id: userField
                onAccepted: passwordField.forceActiveFocus()
            }
            BodyText { text: "Password" }
            Field {
                id: passwordField
                echoMode: TextInput.Password
                onAccepted: root.submit()
            }
        }
        BodyText {
            Layout.fillWidth: true
            text: root.waits ? "Asking the drive…"
                : root.refusal || (root.isLinked ? "No keyring has it, so it is asked for once after each start."
                                                 : "Enter the WebDAV address of your server or provider. On a drive that others use too, end it with a folder of your own, such as /ada.")
            size: Theme.size(17, 15)
            weight: Font.Medium
            color: root.refusal ? Theme.rec : Theme.soft
            wrapMode: Text.Wrap
        }
        RowLayout {
            spacing: Theme.cardGap

            component Answer: PushButton {
                Layout.fillWidth: true
                Layout.preferredWidth: 1
                Layout.preferredHeight: Theme.size(60, 48)
                raised: true
            }
            Answer {
                text: "Cancel"
                onClicked: root.close()
            }
            Answer {
                enabled: !root.waits && root.address.trim() !== ""
                look: "next"
                text: root.isLinked ? "Continue" : "Link"
                onClicked: root.submit()
            }
        }
    }
}
