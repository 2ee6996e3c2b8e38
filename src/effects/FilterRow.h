#pragma once

#include "dsp/FiltBiquad.h"

/// One filter of a fixed response, as a row of a table.
struct FilterRow {
    void (FiltBiquad::*design)(float gainDb, float freqHz, float q) noexcept;
    float gainDb;
    float freqHz;
    float q;  // of shelves, the slope

    void applyTo(FiltBiquad& filter) const noexcept { (filter.*design)(gainDb, freqHz, q); }
};
