#pragma once

#include "dsp/sampleRate.h"

/// The base class of building blocks whose coefficients depend on the sample rate.
class LibCommon {
public:
    virtual ~LibCommon() = default;
    /// Designs everything anew for the current g_sampleRate.
    virtual void onSampleRateChanged() {}

    bool operator==(const LibCommon&) const = default;
};
