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

    // Of its words at that size; Infinity where one is wider than a line.
    function linesAt(size) {
        const widthOf = (words) => Math.ceil(metrics.advanceWidth(words) * size / metrics.font.pixelSize) + 2
        let lines = 0, line = ""
        for (const word of text.split(" ")) {
            if (widthOf(word) > width) return Infinity
            const goesOn = lines > 0 && widthOf(line + " " + word) <= width
            line = goesOn ? line + " " + word : word
            if (!goesOn) ++lines
        }
        return lines
    }

    size: {
        const least = Math.max(Math.min(12, largest), Math.ceil(largest / 2))
        const line = lineHeight * metrics.height / metrics.font.pixelSize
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
