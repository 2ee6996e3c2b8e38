import QtQuick
import Voxari

// The panel of guitar modelling: the guitar to play, or the steps of the analysis.
//   panel   the EffectPanel behind it
EffectEditor {
    id: root
    readonly property alias guide: guide

    showsControls: false

    GuitarGuide {
        id: guide
        shown: root.visible
        onFailed: (reason) => Dialogs.alert("Analysis not saved", reason)
    }
    Item {
        anchors {
            fill: parent
            margins: Theme.gap4
            leftMargin: root.column + Theme.gap4
            bottomMargin: Theme.panelLip + Theme.gap2
        }
        GuitarControls {
            anchors.fill: parent
            visible: guide.step === GuitarGuide.Playing
            panel: root.panel
            guide: root.guide
        }
        GuitarAnalysis {
            anchors.fill: parent
            visible: guide.step !== GuitarGuide.Playing
            guide: root.guide
        }
    }
}
