import QtQuick
import Voxari

// A name that shrinks, down to half, before it is cut or breaks inside a word. Give it a width.
//   largest    its size where there is room
//   room       the height that it may take
//   family     of its lettering
//   maximumLineCount, and everything else as in TitleText
TitleText {
    id: root
    property int largest: Theme.mediumTitle
    property real room: Infinity
    property string family: Theme.titleFont

    // Of a space and of each word, in a lettering of 100 pixels.
    readonly property var widths: [" ", ...text.split(" ")].map((word) => metrics.advanceWidth(word))

    // Of its words at that size; Infinity where one is wider than a line.
    function linesAt(size) {
        const room = (width - 3) * 100 / size
        const [space, ...words] = widths
        let lines = 0, used = 0
        for (const word of words) {
            if (word > room) return Infinity
            const goesOn = lines > 0 && used + space + word <= room
            used = goesOn ? used + space + word : word
            if (!goesOn) ++lines
        }
        return lines
    }

    size: {
        const least = Math.max(Math.min(12, largest), Math.ceil(largest / 2))
        const line = lineHeight * metrics.height / 100
        for (let tried = largest; tried > least; --tried) {
            const lines = linesAt(tried)
            if (lines <= maximumLineCount && (lines * line + 0.18) * tried <= room) return tried
        }
        return least
    }
    font.family: family
    wrapMode: Text.Wrap
    maximumLineCount: 2
    elide: Text.ElideRight

    FontMetrics {
        id: metrics
        font { family: root.family; weight: Font.Bold; pixelSize: 100 }
    }
}
