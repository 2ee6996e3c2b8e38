pragma Singleton
import QtQuick

// What the player turned last, for the top bar. Every control here tells it; others may too:
// Touched.show("Click volume", "+2.0 dB").
QtObject {
    property string label
    property string text

    function show(what, value) {
        label = what
        text = value
    }
}
