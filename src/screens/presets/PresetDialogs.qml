import QtQuick
import Voxari

// Asks before presets are deleted or replaced. Other programs write them, too: a question names what
// stands in the places by now. If that is something else when it is answered, there is another.
QtObject {
    // What is called `known` goes without a question.
    function replace(slot, done, known) {
        const there = Presets.look(slot)
        if (there === "" || there === known) return done()
        Dialogs.confirm(`Replace "${there}"?`, "The preset that is there will be lost.", "Replace",
                        () => replace(slot, done, there), true)
    }
    function remove(slots, done, known) {
        const there = slots.map((slot) => Presets.look(slot)).filter((name) => name !== "")
        const names = there.join(", ")
        if (names === (known ?? "")) {
            if (names !== "") Presets.remove(slots)
            return done?.()
        }
        const one = there.length === 1
        Dialogs.confirm(one ? `Delete "${names}"?` : `Delete these ${there.length} presets?`, one ? "" : names, "Delete",
                        () => remove(slots, done, names), true)
    }
}
