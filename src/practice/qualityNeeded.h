#pragma once

#include <string>

/// Tells the player which setting plays a "loop" or a "project" that has another sample rate.
inline std::string qualityNeeded(const std::string& what, int rateHz) {
    const std::string made = "This " + what + " was made at " + std::to_string(rateHz) + " Hz. ";
    if (rateHz != 44100 && rateHz != 32000) return made + "No quality setting plays it.";
    return made + "Switch high sound quality " + (rateHz == 44100 ? "on" : "off") + " to play it.";
}
