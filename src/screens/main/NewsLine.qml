import QtQuick
import Voxari

// The news for the player, in its place for as long as there is any. A tap puts it away.
BodyText {
    visible: News.line !== ""
    verticalAlignment: Text.AlignVCenter
    wrapMode: Text.Wrap
    fontSizeMode: Text.Fit
    minimumPixelSize: 12
    elide: Text.ElideRight
    text: News.line
    size: Theme.smallText
    color: Theme.light

    TapHandler { onTapped: News.dismiss() }
}
