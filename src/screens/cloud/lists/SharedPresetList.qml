import QtQuick
import Voxari

// A page that is one list of shared presets.
CloudSheet {
    id: root
    required property string loadDataType
    property string loadDataArgument

    Component.onCompleted: presets.show(loadDataType, loadDataArgument)

    SharedPresets { id: presets; anchors.fill: parent; stack: root.stack }
}
