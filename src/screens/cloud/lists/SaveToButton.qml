import QtQuick
import Voxari

PushButton {
    width: Theme.size(184, 124)
    text: "Save to…"
    icon.name: "import"
    iconSize: Theme.size(26, 20)
}
