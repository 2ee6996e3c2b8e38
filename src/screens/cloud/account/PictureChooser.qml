import QtQuick
import QtQuick.Dialogs
import Voxari

// Lets the player choose his picture from a file or, where there is one, with a camera.
Item {
    function ask() {
        if (picture.mayHaveCamera()) camera.source = "PhotoBooth.qml"
        if (camera.status !== Loader.Error && !camera.item?.hasCamera) return files.open()
        Dialogs.sheet("", [{ text: "Take Photo", act: takePhoto }, { text: "Choose From Library", act: () => files.open() }])
    }

    function takePhoto() {
        if (camera.item) return camera.item.open()
        Dialogs.alert("Take Photo", "The camera needs the packages qml6-module-qtmultimedia and gstreamer1.0-plugins-good. "
            + "Install them and start Voxari again.")
    }

    // Where the desktop has no file dialog, the toolkit draws its own in the window's colours.
    Component.onCompleted: Object.assign(Window.window.palette, {
        window: Theme.riser, base: Theme.floor, alternateBase: Theme.floor, button: Theme.edge, light: Theme.edge,
        mid: Theme.rule, dark: Theme.rule, highlight: Theme.glow, highlightedText: Theme.light,
        text: Theme.text, buttonText: Theme.text,
        windowText: Theme.faint      // the path stands on white, whatever the colours
    })

    UserPicture { id: picture }
    FileDialog {
        id: files
        title: "Choose your picture"
        currentFolder: picture.folder
        nameFilters: ["Pictures (*.png *.jpg *.jpeg *.PNG *.JPG *.JPEG)"]
        onAccepted: picture.useFile(selectedFile)
    }
    Loader {
        id: camera
        onLoaded: item.taken.connect((photo) => picture.usePhoto(photo))
    }
}
