import QtQuick
import Voxari

// A face for what is no effect and has no picture, such as a song: colour and wave follow from its name.
Face {
    property string name

    key: name
    category: categoryOfName(name)
    figure: figureOfName(name)
    stringY: 0.49 * height
    amplitude: 0.24 * height
}
