import QtQuick
import QtQuick.Templates as T
import Voxari

// A line of text to write in, with a button that clears it while there is something to clear.
//   text, placeholderText, accepted()   as in TextField
T.TextField {
    id: root

    implicitWidth: 300
    implicitHeight: Theme.size(56, 48)
    leftPadding: 14
    rightPadding: Theme.touch
    color: Theme.light
    selectionColor: Theme.glow
    selectedTextColor: Theme.light
    placeholderTextColor: Theme.faint
    selectByMouse: true
    Accessible.name: placeholderText
    verticalAlignment: TextInput.AlignVCenter
    font { family: Theme.bodyFont; weight: Font.DemiBold; pixelSize: Theme.size(18, 16) }
    // With the cursor at the start, the keyboard on the screen begins the new text with a capital.
    function selectAll() { select(length, 0) }
    onActiveFocusChanged: if (activeFocus && [Qt.TabFocusReason, Qt.BacktabFocusReason].includes(focusReason)) selectAll()

    background: Rectangle {
        radius: Theme.size(14, 11)
        color: "#120F15"
        border { color: root.activeFocus ? Theme.light : Theme.rule; width: 2 }
    }
    cursorDelegate: Rectangle {
        width: 2
        color: Theme.light
        visible: root.activeFocus
    }
    Text {
        x: root.leftPadding
        width: root.width - root.leftPadding - root.rightPadding
        height: root.height
        visible: root.text === "" && root.preeditText === ""
        text: root.placeholderText
        textFormat: Text.PlainText
        color: root.placeholderTextColor
        font: root.font
        elide: Text.ElideRight
        verticalAlignment: Text.AlignVCenter
    }
    T.AbstractButton {
        visible: root.activeFocus && root.text !== ""
        width: Theme.touch; height: root.height
        x: root.width - width
        focusPolicy: Qt.NoFocus
        Accessible.name: "Clear"
        onClicked: {
            root.clear()
            root.textEdited()
            root.forceActiveFocus()
        }
        contentItem: Item {
            Icon { anchors.centerIn: parent; width: 18; height: 18; name: "close"; lineWidth: 3; color: Theme.soft }
        }
    }
}
