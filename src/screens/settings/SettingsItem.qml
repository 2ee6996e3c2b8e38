import QtQuick
import QtQuick.Templates as T
import Voxari

// One row: what it is about on the left, what can be done on the right.
//   cell         from a SettingsPane
//   edited(to)   true, a position, a text or the index of a choice
//   tapped()     the row does something, or leads on
//   entered()    Return was pressed in its field
T.AbstractButton {
    id: root
    required property int index
    required property var cell
    readonly property bool isGroup: cell.kind === SettingsPane.Group
    readonly property bool leads: cell.kind === SettingsPane.Button || cell.kind === SettingsPane.Page
    readonly property real leastHeight: isGroup ? Theme.size(60, 44)
        : cell.kind === SettingsPane.Info && !cell.detail ? Theme.size(60, 46) : Theme.size(84, 62)
    signal edited(var to)
    signal tapped()
    signal entered()

    function focusControl() { control.item?.forceActiveFocus() }

    implicitHeight: isGroup ? leastHeight : Math.max(leastHeight, labels.height + Theme.size(24, 16))
    enabled: !isGroup
    focusPolicy: leads ? Qt.StrongFocus : Qt.NoFocus
    text: cell.title
    onClicked: {
        if (cell.kind === SettingsPane.Switch) edited(!cell.on)
        else if (leads) tapped()
    }

    background: Rectangle {
        color: root.pressed && root.leads ? Theme.riser : "transparent"

        Rectangle {
            visible: !root.isGroup
            x: root.leftPadding
            y: parent.height - 1
            width: parent.width - 2 * x
            height: 1
            color: Theme.edge
        }
        FocusFrame { active: root.visualFocus; around: Theme.tileRadius; outside: 0 }
    }
    contentItem: Item {
        TitleText {
            visible: root.isGroup
            y: parent.height - Theme.size(34, 27)
            text: root.cell.title
            size: Theme.size(24, 18)
            color: Theme.light
        }
        Column {
            id: labels
            visible: !root.isGroup
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width - control.width - (control.width ? Theme.gap4 : 0)
            spacing: Theme.size(4, 2)

            BodyText {
                width: parent.width
                text: root.cell.title
                size: Theme.largeText
                elide: Text.ElideRight
            }
            BodyText {
                visible: text !== ""
                width: parent.width
                text: root.cell.detail
                size: Theme.smallText
                weight: Font.Medium
                color: Theme.soft
                wrapMode: Text.Wrap
                maximumLineCount: 3
                elide: Text.ElideRight
            }
        }
        Loader {
            id: control
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            sourceComponent: ({
                [SettingsPane.Switch]: onOff,
                [SettingsPane.Slider]: slider,
                [SettingsPane.Text]: entry,
                [SettingsPane.Masked]: masked,
                [SettingsPane.Choice]: choice,
                [SettingsPane.Info]: info,
                [SettingsPane.Button]: arrow,
                [SettingsPane.Page]: arrow
            })[root.cell.kind] ?? null
        }
    }

    Component {
        id: onOff
        ToggleSwitch {
            bodyWidth: Theme.size(86, 60)
            Accessible.name: root.cell.title
            on: root.cell.on
            onClicked: root.edited(!root.cell.on)
        }
    }
    Component {
        id: choice
        ListField {
            width: Theme.size(260, 210)
            title: root.cell.title
            texts: root.cell.choices
            value: root.cell.choice
            staysOpen: false
            onPicked: (index) => root.edited(index)
        }
    }
    Component {
        id: slider
        Row {
            spacing: Theme.gap3
            BodyText {
                anchors.verticalCenter: parent.verticalCenter
                text: root.cell.text
                size: Theme.largeText
                color: Theme.light
            }
            LevelSlider {
                width: Theme.size(260, 190)
                Accessible.name: root.cell.title
                groundColor: Theme.floor
                value: root.cell.position
                onMoved: (value) => root.edited(value)
            }
        }
    }
    Component {
        id: entry
        TextEntry {
            width: Theme.size(320, 250)
            Accessible.name: root.cell.title
            text: root.cell.text
            inputMethodHints: Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
            onEditingFinished: root.edited(text)
            onAccepted: root.entered()
            onVisibleChanged: if (!visible) focus = false      // which hands over what was typed
        }
    }
    Component {
        id: masked
        TextEntry {
            width: Theme.size(320, 250)
            Accessible.name: root.cell.title
            text: root.cell.text
            echoMode: TextInput.Password
            inputMethodHints: Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
            onTextEdited: root.edited(text)
            onAccepted: root.entered()
        }
    }
    Component {
        id: info
        BodyText {
            width: Math.min(implicitWidth, 0.6 * root.width)
            text: root.cell.text
            size: Theme.largeText
            color: Theme.light
            elide: Text.ElideRight
        }
    }
    Component {
        id: arrow
        Icon {
            width: Theme.size(24, 20)
            height: width
            name: "right"
            color: Theme.soft
        }
    }
}
