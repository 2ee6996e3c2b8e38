import QtQuick
import QtQuick.Layouts
import Voxari

// The log-in or the sign-up form. Return goes to the next field, and sends from the last.
AccountSheet {
    id: root

    function submit() {
        Qt.inputMethod.commit()
        done.forceActiveFocus()      // a field hands over its text when it loses the focus
        CloudAccount.submitForm()
        rows.refresh()
    }

    title: rows.title
    onOpened: {
        column.ensurePolished()      // the list has its rows once it has its height
        rows.focusEmptyRow()
    }
    onClosed: CloudAccount.closeForm()

    contentItem: Item {
        implicitWidth: 620
        implicitHeight: column.implicitHeight + 2 * Theme.gap4

        ColumnLayout {
            id: column
            anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gap4 }
            spacing: Theme.gap4

            TitleText {
                visible: !root.full
                text: root.title
                size: Theme.size(26, 20)
            }
            SettingsList {
                id: rows
                Layout.fillWidth: true
                Layout.leftMargin: -inset
                Layout.rightMargin: -inset
                Layout.preferredHeight: count * Theme.size(84, 62)
                interactive: false
                Component.onCompleted: file = CloudAccount.form
                onEntered: (row) => row + 1 < count ? focusRow(row + 1) : root.submit()
            }
            RowLayout {
                Layout.alignment: Qt.AlignRight
                spacing: Theme.cardGap

                PushButton {
                    Layout.preferredWidth: 155
                    visible: !root.full
                    raised: true
                    text: "Cancel"
                    onClicked: root.close()
                }
                PushButton {
                    id: done
                    Layout.preferredWidth: Theme.size(155, 250)
                    look: "next"
                    text: "Done"
                    onClicked: root.submit()
                }
            }
        }
    }
}
