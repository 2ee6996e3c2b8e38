#pragma once

#include "dsp/sampleRate.h"

/// Root of what is designed for a sample rate.
class LibCommon {
public:
    virtual ~LibCommon() = default;
    /// Designs everything anew for the current g_sampleRate.
    virtual void onSampleRateChanged() {}
};
