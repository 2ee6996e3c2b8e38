import QtQuick
import QtQuick.Layouts
import Voxari

// Asks for the account of a drive, and stays until the drive has accepted it. It is made for one
// question and goes with it, the password too.
//   address, user   what the fields begin with
//   isLinked        only the password is missing
DialogBox {
    id: root
    property alias address: addressField.text
    property alias user: userField.text
    property bool isLinked: false
    property bool waits: false
    property bool isAccepted: false
    property string refusal
    readonly property bool isComplete: !waits && address.trim() !== ""

    function submit() {
        if (!isComplete) return
        waits = true
        refusal = ""
        Backup.link(address, user, passwordField.text)
    }

    width: Math.min(620, parent ? parent.width - 2 * Theme.margin : 620)
    staysOpen: true
    title: isLinked ? "Password of the drive" : "Link a drive"
    buttons: [{ text: "Cancel" }, { text: isLinked ? "Continue" : "Link", look: "next", enabled: isComplete }]
    onOpened: (address === "" ? addressField : passwordField).forceActiveFocus()
    onAnswered: (index) => {
        if (index === 0) close()
        else if (index === 1) submit()
    }
    onClosed: {
        if (!isAccepted) Backup.cancel()
        destroy()
    }

    readonly property Connections drive: Connections {
        target: Backup
        function onAccountAccepted() {
            root.isAccepted = true
            root.close()
        }
        function onAccountRefused(reason) {
            root.waits = false
            root.refusal = reason
        }
    }

    component Field: TextEntry {
        Layout.fillWidth: true
        inputMethodHints: Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
        activeFocusOnTab: true
        readOnly: root.waits
    }

    content: Column {
        width: parent.width
        spacing: Theme.gap4
        Keys.onReturnPressed: {}    // each field says where it leads
        Keys.onEnterPressed: {}
        GridLayout {
            width: parent.width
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
            width: parent.width
            text: root.waits ? "Asking the drive…"
                : root.refusal || (root.isLinked ? "No keyring has it, so it is asked for once after each start."
                                                 : "Enter the WebDAV address of your server or provider. On a drive that others use too, end it with a folder of your own, such as /ada.")
            size: Theme.size(17, 15)
            weight: Font.Medium
            color: root.refusal ? Theme.rec : Theme.soft
            wrapMode: Text.Wrap
        }
    }
}
