import QtQuick
import QtQuick.Layouts
import QtMultimedia
import Voxari

// Shows what the camera sees, cut square, and takes a photo. The camera runs only while it is open.
//   hasCamera
//   taken(photo)
Popover {
    id: root
    readonly property bool hasCamera: devices.videoInputs.length > 0
    // The software renderer draws no video: it gets one still after another.
    readonly property bool showsStills: finder.GraphicsInfo.api === GraphicsInfo.Software
    property bool wanted: false
    signal taken(var photo)

    title: "Take Photo"
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: parent ? Math.round((parent.height - height) / 2) : 0
    onAboutToShow: wanted = false

    MediaDevices { id: devices }
    CaptureSession {
        videoOutput: video
        camera: Camera {
            active: root.visible
            onErrorOccurred: (error, text) => {
                root.close()
                Dialogs.alert("User Image", text)
            }
        }
        imageCapture: ImageCapture {
            id: shutter
            onImageCaptured: (id, photo) => {
                if (!root.wanted || !root.visible) return
                root.close()
                root.taken(photo)
            }
        }
    }
    Timer {
        interval: 200
        repeat: true
        running: root.visible && (root.showsStills || root.wanted)
        onTriggered: if (shutter.readyForCapture) shutter.capture()
    }

    contentItem: ColumnLayout {
        spacing: Theme.gap3

        Item {
            id: finder
            Layout.alignment: Qt.AlignHCenter
            implicitWidth: Theme.size(420, 320)
            implicitHeight: implicitWidth
            clip: true

            VideoOutput {
                id: video
                anchors.fill: parent
                visible: !root.showsStills
                fillMode: VideoOutput.PreserveAspectCrop
            }
            Image {
                anchors.fill: parent
                source: root.showsStills && root.visible ? shutter.preview : ""
                fillMode: Image.PreserveAspectCrop
                cache: false
            }
        }
        PushButton {
            Layout.alignment: Qt.AlignHCenter
            Layout.preferredWidth: finder.implicitWidth
            look: "next"
            text: "Take Photo"
            onClicked: root.wanted = true
        }
    }
}
