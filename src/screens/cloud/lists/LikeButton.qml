import QtQuick
import Voxari

// Stays lit once the player likes a preset: a like can't be taken back.
PushButton {
    width: Theme.size(104, 72)
    text: "Like"
    enabled: !on
    opacity: 1
    Accessible.checked: on
}
