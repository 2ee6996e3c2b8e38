import QtQuick
import Voxari

// What can be done with one place: what is heard now goes into it and may be shared, or its preset gets
// another name or is deleted. Where another preset sounds, Return only renames. If a foot switch or MIDI
// loads a preset meanwhile, that one plays, and the sound from before it is saved; into the place that
// plays, it is heard again.
//   openFor(item, place)
Popover {
    id: root
    property var slot    // a PresetSlot: the bank that is shown may be another one by the time it is saved
    property string label
    property string bank
    property string name
    property string there    // as questions call it; "" in an empty place
    readonly property bool exists: there !== ""
    property bool damaged: false
    property bool isOther: false
    property bool isFactory: false
    readonly property bool renames: isOther && !damaged && !sharing.isShared
    readonly property string where: bank === Presets.bank ? "" : " in " + bank
    readonly property string sound: sharing.isReplaced ? "what you heard when this opened" : "what you hear now"

    title: "Save Preset " + label
    function openFor(item, place) {
        slot = Presets.at(place)
        there = Presets.look(slot)
        bank = Presets.bank
        isFactory = Presets.isFactory
        label = item.label
        name = item.name
        damaged = item.damaged
        sharing.open(slot)
        isOther = exists && !sharing.isFrom(slot)
        field.text = name
        anchorItem = item
        open()
        field.forceActiveFocus()
        field.selectAll()
    }
    function finish(done) {
        close()
        done()
    }
    function rename() {
        Qt.inputMethod.commit()
        finish(() => { if (field.text !== name) Presets.rename(slot, field.text) })
    }
    function save() {
        Qt.inputMethod.commit()
        const fault = sharing.fault(field.text)
        if (fault) return Dialogs.alert("Not saved yet", fault, () => field.forceActiveFocus())
        const done = () => finish(() => sharing.save(field.text))
        const known = Presets.look(slot)
        losses.replace(slot, done, sharing.isFrom(slot) ? known : undefined)
    }

    PresetShareForm { id: sharing }
    PresetDialogs { id: losses }

    contentItem: Item {
        implicitWidth: 460
        implicitHeight: rows.implicitHeight + 2 * Theme.gap4

        Column {
            id: rows
            x: Theme.gap4
            y: Theme.gap4
            width: parent.width - 2 * x
            spacing: Theme.gap4

            TitleText {
                visible: !root.full
                width: parent.width
                text: root.title
                size: Theme.size(26, 20)
            }
            TextEntry {
                id: field
                width: parent.width
                placeholderText: "Name"
                maximumLength: 100
                onAccepted: root.renames ? root.rename() : root.save()
            }
            BodyText {
                width: parent.width
                topPadding: Theme.size(0, 8)    // clear of the handles of a selection above
                text: !root.exists ? `Keeps ${root.sound}${root.where}.`
                    : `Saving puts ${root.sound} in the place of "${root.there}"` + (root.isFactory ? ", a preset of the factory bank." : root.where + ".")
                size: Theme.smallText
                weight: Font.Medium
                color: Theme.soft
                wrapMode: Text.Wrap
            }
            Loader {
                width: parent.width
                active: root.visible && sharing.hasService
                visible: active
                sourceComponent: SharingRows {
                    form: sharing
                    onAccepted: root.save()
                }
            }
            Row {
                width: parent.width
                spacing: Theme.gap2
                readonly property real share: (width - 2 * spacing) / 3

                PushButton {
                    width: parent.share
                    enabled: root.exists
                    raised: true
                    look: "danger"
                    text: "Delete Preset"
                    onClicked: root.finish(() => losses.remove([root.slot]))
                }
                PushButton {
                    width: parent.share
                    enabled: root.exists && !root.damaged && field.text !== root.name
                    raised: true
                    look: root.renames ? "next" : "plain"
                    text: "Rename only"
                    onClicked: root.rename()
                }
                PushButton {
                    width: parent.share
                    raised: true
                    look: root.renames ? "plain" : "next"
                    text: sharing.isShared ? "Save and Share" : "Save"
                    onClicked: root.save()
                }
            }
        }
    }
}
