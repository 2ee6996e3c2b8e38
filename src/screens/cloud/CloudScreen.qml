import QtQuick
import Voxari

// Presets that players share.
Item {
    CloudBrowser { anchors.fill: parent }
}
