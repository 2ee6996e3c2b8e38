import QtQuick
import QtQuick.Layouts
import Voxari

// The rows of the form "Save Preset" that share it with other players.
//   form         what stands in them
//   accepted()   Return was pressed in the description
ColumnLayout {
    id: root
    required property PresetShareForm form
    signal accepted()

    spacing: Theme.gap3

    component Line: BodyText {
        Layout.fillWidth: true
        size: Theme.smallText
        weight: Font.Medium
        color: Theme.soft
        wrapMode: Text.Wrap
    }

    Connections {
        target: CloudAccount
        function onLoggedIn() { root.form.isShared = !root.form.hasAmpPack }
    }
    Line {
        visible: root.form.hasAmpPack
        text: "A preset with an amp of your own can't be shared."
    }
    RowLayout {
        visible: !root.form.hasAmpPack
        spacing: Theme.gap2

        BodyText {
            Layout.fillWidth: true
            text: CloudAccount.isLoggedIn ? "Share" : "To share it:"
            size: Theme.largeText

            TapHandler {
                enabled: CloudAccount.isLoggedIn
                margin: Theme.gap3
                onTapped: root.form.isShared = !root.form.isShared
            }
        }
        ToggleSwitch {
            visible: CloudAccount.isLoggedIn
            bodyWidth: Theme.size(86, 60)
            on: root.form.isShared
            Accessible.name: "Share"
            onClicked: root.form.isShared = !root.form.isShared
        }
        Repeater {
            model: CloudAccount.isLoggedIn ? [] : ["Log In", "Sign Up"]
            PushButton {
                required property int index
                required property string modelData
                Layout.preferredWidth: (root.width - 2 * Theme.gap2) / 3
                raised: true
                text: modelData
                onClicked: index === 0 ? CloudAccount.logIn() : CloudAccount.signUp()
            }
        }
    }
    TextEntry {
        Layout.fillWidth: true
        visible: root.form.isShared
        placeholderText: "Description"
        maximumLength: 1000
        text: root.form.description
        onTextEdited: root.form.description = text
        onAccepted: root.accepted()
    }
    RowLayout {
        visible: root.form.isShared

        BodyText {
            Layout.fillWidth: true
            text: "Category"
            size: Theme.largeText
        }
        PushButton {
            id: category
            Layout.preferredWidth: (2 * root.width - Theme.gap2) / 3
            implicitHeight: Theme.touch
            raised: true
            icon.name: "down"
            text: root.form.categories[root.form.category] ?? "Choose…"
            onClicked: categories.open()
        }
        ChoiceMenu {
            id: categories
            anchorItem: category
            title: "Category"
            texts: root.form.categories
            currentIndex: root.form.category
            onPicked: (index) => root.form.category = index
        }
    }
    Line {
        visible: root.form.isShared && root.form.hasPedalPack
        text: "Others won't hear the pedal that you built yourself."
    }
}
