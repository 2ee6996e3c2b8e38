import QtQuick
import Voxari

// What knobs, faders, sliders and treadles have in common. It is no Control of the toolkit's, as
// screen readers take those for mere room around others.
//   value              the answer to moved() comes back by the binding
//   label, valueText   for the top bar while it is held, and for screen readers
//   touchedLabel       there in place of a label that is short
//   nudged(way)        a key or a screen reader moves it, by a part of its span
Item {
    id: root
    property real value: 0
    property string label
    property string touchedLabel: label
    property string valueText
    property bool pressed: false
    readonly property bool visualFocus: activeFocus && InputUse.byKeys
    signal moved(real value)
    signal nudged(real way)

    opacity: enabled ? 1 : 0.38
    activeFocusOnTab: true
    z: visualFocus ? 1 : 0    // the frame of the focus lies over the neighbours
    onValueTextChanged: if (pressed && touchedLabel) Touched.show(touchedLabel, valueText)
    onPressedChanged: if (pressed && touchedLabel) Touched.show(touchedLabel, valueText)

    Accessible.role: Accessible.Slider
    Accessible.name: touchedLabel
    Accessible.description: valueText
    Accessible.onIncreaseAction: nudged(0.05)
    Accessible.onDecreaseAction: nudged(-0.05)
}
