/*
 * Turns stored control values into the labels players read and into a driver's index, with a
 * fallback for unmatched values.
 */
#include "effects/builder/poweramps/powerAmpParts.h"

std::wstring powerTubeText(float value) {
    return isPowerCode(value) ? kPowerChoices[powerChoiceAt(value)].name : text::tenths(value);
}

int anyDriver(float value) {
    int tube = 0;
    while (tube < 4 && !isCode(value, tube)) ++tube;
    return tube;
}

std::wstring modernBelow(float value) {
    return value < 0.5f ? L"Presence: Modern" : L"Presence: Vintage";
}
