pragma Singleton
import QtQuick

// Messages and questions, from any screen:
//   Dialogs.alert("Not saved", "The disk is full.")
//   Dialogs.confirm("Delete 3 presets?", "", "Delete", () => ..., true)     the last: it destroys something
//   Dialogs.prompt("Name of the bank", "Bank 1", (text) => ...)
//   Dialogs.sheet("2B Small Hours", [{ text: "Rename", act: () => ... }, { text: "Delete", act: () => ..., destroys: true }])
//   const work = Dialogs.progress("Uploading", () => ...); work.fraction = 0.5; work.close()     the function, if any, cancels it
//   Dialogs.note("Saved")     goes away by itself
// The main window sets host, any item in it. All return the dialog, which close() takes away.
QtObject {
    id: root
    property Item host

    // Made when first needed: a singleton that names a type of its own module waits for itself.
    property Component box

    function show(properties, done) {
        box = box ?? Qt.createComponent("DialogBox.qml")
        const dialog = box.createObject(host, properties)
        dialog.answered.connect((index) => {
            if (done) done(index, dialog.entry)
            dialog.destroy()
        })
        dialog.open()
        return dialog
    }

    function alert(title, text, done) {
        return show({ title, text, buttons: [{ text: "OK", look: "next" }] }, done)
    }
    function confirm(title, text, action, done, destroys) {
        const buttons = [{ text: "Cancel" }, { text: action, look: destroys ? "rec" : "next" }]
        return show({ title, text, buttons }, (index) => { if (index === 1) done() })
    }
    function prompt(title, entry, done, action, text) {
        const buttons = [{ text: "Cancel" }, { text: action ?? "OK", look: "next" }]
        return show({ title, text: text ?? "", entry, buttons, hasEntry: true },
                    (index, written) => { if (index === 1) done(written) })
    }
    function sheet(title, actions) {
        const buttons = actions.map((one) => ({ text: one.text, look: one.destroys ? "danger" : "plain" }))
        buttons.push({ text: "Cancel", look: "quiet" })
        return show({ title, buttons, stacked: true }, (index) => actions[index]?.act())
    }
    function progress(title, cancel, text) {
        return show({ title, text: text ?? "", fraction: -1, buttons: cancel ? [{ text: "Cancel" }] : [] },
                    (index) => { if (index === 0) cancel() })
    }
    function note(title, text) { return show({ title, text: text ?? "", lifetime: 1400 }) }
}
