/*
 * Runs the sound through a shelf and a low cut, then takes the mean square in decibels.
 */
#include "measure/loudness.h"

#include <cmath>

#include "dsp/FiltBiquad.h"

double loudnessDb(std::span<const float> sound) {
    FiltBiquad shelf, lowCut;
    shelf.designHighShelf(4.0f, 1500.0f, 4.0f);
    lowCut.designHighPass(0.0f, 38.0f, 0.5f);
    double power = 0.0;
    for (const float sample : sound) {
        const double heard = lowCut.processSample(shelf.processSample(sample));
        power += heard * heard;
    }
    // The 1e-20 keeps the logarithm finite: silence gives -200.7.
    return 10.0 * std::log10(power / static_cast<double>(sound.size()) + 1e-20) - 0.7;
}
