pragma Singleton
import QtQuick
import Voxari

// The measures of the design, and with them its colours (Theme.stage, Theme.light ...; the
// categories as Theme.enamel("STOMP").mid).
//   compact        small window: the main window sets it below 1000 px of width or 640 of height
//   size(a, b)     a on a tablet, b when compact
//   growth         how much larger than the design's 1280 x 800 the window is: 1 to 1.5
//   knobMethod     how knobs turn, the text of the setting "Main.KnobControlMethod"
//   knobGlow       whether a knob glows while it is touched
// Sizes are in device independent pixels. The scale factor for dense screens belongs to the
// toolkit: touchScale (screenScale.h) as QT_SCALE_FACTOR, set before the application object exists.
ThemeColors {
    property bool compact: false
    property real growth: 1
    property string knobMethod: "AutoDetect"
    property bool knobGlow: true

    function size(tablet, narrow) { return compact ? narrow : tablet }

    // League Spartan Bold, for names and big figures (TitleText)
    readonly property string titleFont: "League Spartan"
    readonly property int panelTitle: size(50, 28)
    readonly property int largeTitle: size(30, 22)
    readonly property int mediumTitle: size(21, 15)
    readonly property int tileTitle: size(17, 13)

    // Inter, for labels and values (BodyText)
    readonly property string bodyFont: "Inter"
    readonly property int valueText: size(24, 18)
    readonly property int largeText: size(20, 15)
    readonly property int labelText: size(18, 14)
    readonly property int smallText: size(16, 13)
    readonly property int tinyText: size(14, 12)

    // Spacing, from the closest to the widest
    readonly property int gap1: 4
    readonly property int gap2: size(8, 6)
    readonly property int gap3: size(12, 8)
    readonly property int gap4: size(16, 10)
    readonly property int gap5: size(24, 14)
    readonly property int gap6: size(32, 20)
    readonly property int margin: size(16, 10)
    readonly property int cardGap: size(10, 6)

    readonly property int panelRadius: size(28, 20)
    readonly property int tileRadius: size(16, 12)
    readonly property int buttonRadius: size(18, 13)
    readonly property int chipRadius: size(10, 8)
    readonly property int panelLip: size(9, 6)         // the deep edge below an enamel slab
    readonly property int tileLip: size(5, 4)

    readonly property int touch: size(53, 47)          // no touch area is smaller
    readonly property int railWidth: size(88, 68)
    readonly property int barHeight: size(64, 52)

    // Milliseconds
    readonly property int pressTime: 80
    readonly property int tileTime: 200
    readonly property int drawerTime: 250
    readonly property int fadeTime: 300
}
