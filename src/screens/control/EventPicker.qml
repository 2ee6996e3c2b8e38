import QtQuick
import Voxari

// Chooses what a control fires: folders on the left, their events on the right.
//   ask(types, descriptor)   opens at that descriptor, with only those of these types
//   hideNone, withStageButtons
//   picked(descriptor)       "" for none
Popover {
    id: root
    property bool hideNone: false
    property bool withStageButtons: true
    property var folders: []
    property int folder: 0
    property string current
    signal picked(string descriptor)

    function ask(types, descriptor) {
        const all = FootControl.events(types, withStageButtons)
        folder = Math.max(0, all.findIndex((one) => one.children.some((leaf) => leaf.id === descriptor)))
        folders = all
        current = descriptor
        open()
    }
    function choose(descriptor) {
        close()
        picked(descriptor)
    }

    title: "Controls"
    full: true
    padding: Theme.margin
    onOpened: {
        folderList.positionViewAtIndex(folder, ListView.Contain)
        eventList.positionViewAtIndex(Math.max(0, eventList.model.findIndex((leaf) => leaf.id === current)), ListView.Contain)
    }

    contentItem: Item {
        EventRow {
            id: none
            visible: !root.hideNone
            width: folderList.width
            node: ({ title: "NONE", detail: "The control does nothing", icon: "close" })
            onClicked: root.choose("")
        }
        ListView {
            id: folderList
            y: root.hideNone ? 0 : none.height + Theme.gap3
            width: 0.42 * parent.width
            height: parent.height - y
            clip: true
            spacing: Theme.gap1
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: false
            model: root.folders
            delegate: EventRow {
                required property int index
                required property var modelData
                width: folderList.width
                node: modelData
                chosen: index === root.folder
                mark: "right"
                onClicked: root.folder = index
                onVisualFocusChanged: if (visualFocus) folderList.positionViewAtIndex(index, ListView.Contain)
            }
        }
        ListView {
            id: eventList
            anchors { fill: parent; leftMargin: folderList.width + Theme.margin }
            clip: true
            spacing: Theme.gap1
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: false
            model: root.folders[root.folder]?.children ?? []
            delegate: EventRow {
                required property int index
                required property var modelData
                width: eventList.width
                node: modelData
                chosen: modelData.id === root.current
                mark: chosen ? "check" : ""
                onClicked: root.choose(modelData.id)
                onVisualFocusChanged: if (visualFocus) eventList.positionViewAtIndex(index, ListView.Contain)
            }
        }
    }
}
