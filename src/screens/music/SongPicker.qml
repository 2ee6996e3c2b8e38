import QtQuick
import Voxari

// Lets the player pick a song from the music library. A Popover that any screen can open.
//   picked(song)   hand it on to a Q_INVOKABLE that takes a QVariant: song.value<MusicItem>(). That asks
//                  checkImport() first. The picker stays open until its opener closes it.
Popover {
    id: root
    readonly property real room: !parent ? 0
        : Math.max(anchorRect.y, parent.height - anchorRect.y - anchorRect.height) - 26 - 2 * padding
    signal picked(var song)

    title: "Music library"
    contentWidth: 620
    contentHeight: Math.min(760, room)

    SongImporterController {
        id: library
        active: root.visible
        onDidSelectItem: (song) => root.picked(song)
    }
    contentItem: Item {
        implicitWidth: root.contentWidth
        implicitHeight: root.contentHeight

        ChoiceRow {
            id: tabs
            width: done.visible ? done.x - Theme.gap4 : parent.width
            height: Theme.size(56, 48)
            texts: library.tabs
            textSize: Theme.size(18, 15)
            currentIndex: library.tab
            raised: !root.full
            onPicked: (index) => {
                library.showTab(index)
                main.toTop()
            }
        }
        PushButton {
            id: done
            visible: !root.full    // which has its way back
            anchors.right: parent.right
            height: tabs.height
            text: "Done"
            look: "next"
            onClicked: root.close()
        }
        ItemList {
            id: main
            visible: !library.isInGroup
            anchors { fill: parent; topMargin: tabs.height + Theme.gap2 }
            list: library.mainList
        }
        BodyText {
            anchors { fill: main; margins: Theme.gap5 }
            text: library.notice
            color: Theme.soft
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        Item {
            visible: library.isInGroup
            anchors.fill: main
            onVisibleChanged: songs.toTop()

            PushButton {
                id: back
                width: height
                height: tabs.height
                raised: !root.full
                icon.name: "left"
                Accessible.name: "Back"
                onClicked: library.leaveGroup()
            }
            TitleText {
                anchors { left: back.right; leftMargin: Theme.gap4; right: parent.right; verticalCenter: back.verticalCenter }
                text: library.groupTitle
                size: Theme.largeTitle
                elide: Text.ElideRight
            }
            ItemList {
                id: songs
                anchors { fill: parent; topMargin: back.height + Theme.gap1 }
                list: library.groupList
            }
        }
    }
}
