import QtQuick
import Voxari

// A ring with a segment for each bar, which fills as the loop runs. Above 32 bars it is unbroken.
//   bars, elapsed   elapsed in bars; 0: nothing is lit
//   lit             the colour of the running bar
Canvas {
    id: root
    property int bars: 1
    property real elapsed: 0
    property color lit: Theme.light
    readonly property int degrees: Math.floor(360 * Math.min(1, elapsed / bars))    // one picture for each

    onDegreesChanged: requestPaint()
    onBarsChanged: requestPaint()
    onLitChanged: requestPaint()
    onPaint: {
        const pen = getContext("2d")
        const middle = width / 2
        const count = bars > 32 ? 1 : bars
        const gap = count > 1 ? Math.min(0.006, 0.1 / count) : 0
        const done = degrees / 360
        function arc(from, to, color) {    // in turns, from the top
            if (to <= from) return
            pen.beginPath()
            pen.arc(middle, middle, 0.9 * middle, 2 * Math.PI * (from - 0.25), 2 * Math.PI * (to - 0.25))
            pen.strokeStyle = color
            pen.stroke()
        }
        pen.reset()
        pen.lineWidth = 0.19 * middle
        for (let bar = 0; bar < count; ++bar) {
            const from = bar / count + gap, to = (bar + 1) / count - gap
            const isPast = done >= (bar + 1) / count, isRunning = !isPast && done > bar / count
            arc(from, to, isPast ? Qt.lighter(Theme.glow, 1.6) : isRunning ? Theme.edge : Theme.riser)
            if (isRunning) arc(from, Math.min(to, done), lit)
        }
    }
}
