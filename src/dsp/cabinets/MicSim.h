#pragma once

#include <array>
#include <string>

#include "dsp/filters/FiltBiquad.h"

/// A microphone simulation: the equalisation that a microphone gives to a cabinet.
class MicSim : public LibCommon {
public:
    enum Type { Bypass = 0, C414B = 1, SM57 = 6 };

    /// An unknown type is kept, but changes nothing.
    void setMicType(int type);
    void setFilterMode(int mode);
    void onSampleRateChanged() override;

    const std::wstring& name() const noexcept { return m_name; }
    int activeBands() const noexcept { return m_activeBands; }
    /// `in` and `out` may be the same memory.
    void process(const float* in, float* out, int32_t frames) noexcept;
    /// A roll-off at the top, for those who want one.
    FiltBiquad& outputLowPass() noexcept { return m_outputLowPass; }

private:
    int m_type = Bypass;
    int m_filterMode = 0;
    std::array<FiltBiquad, 3> m_bands;  // high-pass, lows, presence
    FiltBiquad m_outputLowPass;
    int m_activeBands = 0;
    std::wstring m_name;
};
