import QtQuick
import Voxari

// The string of light, closed to a circle. It is drawn once for each state, and doesn't move.
//   bent    a loop lies on it; otherwise it is at rest
//   live    the loop is heard or recorded
Canvas {
    id: root
    property bool bent: false
    property bool live: false

    onBentChanged: requestPaint()
    onLiveChanged: requestPaint()
    onPaint: {
        const pen = getContext("2d")
        const middle = width / 2
        const companions = bent ? 4 : 0
        const points = 288
        pen.reset()
        for (let line = companions; line >= 0; --line) {    // 0 is the string itself
            const lag = line / 4
            pen.beginPath()
            for (let point = 0; point < points; ++point) {
                const angle = 2 * Math.PI * point / points
                const wave = Math.sin(17 * angle + 1.5 * lag) * (0.8 + 0.2 * Math.sin(3 * angle)) * (1 - 0.5 * lag)
                const radius = middle * (0.94 + (bent ? 0.05 * wave : 0))
                pen.lineTo(middle + radius * Math.sin(angle), middle - radius * Math.cos(angle))
            }
            pen.closePath()
            pen.globalAlpha = line === 0 ? 1 : 0.3
            pen.lineWidth = line === 0 ? Math.max(1.5, middle / 70) : 1
            pen.strokeStyle = live ? Theme.light : Theme.rule
            pen.stroke()
        }
    }
}
