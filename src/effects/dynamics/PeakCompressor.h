#pragma once

#include <array>

#include "dsp/envelopes/Glide.h"
#include "dsp/envelopes/KnobTaper.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/frame/TableFx.h"

/// Where the knobs of a compressor put it.
struct CompressorSettings {
    float thresholdDb = 0.0f;
    float ratio = 5.0f;
    float attackSeconds = 0.01f;
    float releaseSeconds = 0.25f;
    float level = 1.0f;   // gain behind it
    float pad = 1.0f;     // gain in front of it
    float toneDb = 0.0f;  // of the highs, where there is a tone control
    float volume = 0.0f;  // where the tapered volume knob stands, if there is one
};

struct CompressorDesign {
    using Knobs = std::array<float, 4>;  // from 0 to 1, whatever a preset says

    std::span<const ParamRow> controls;
    CompressorSettings (*settings)(const Knobs& knobs);
    bool isSoft = false;  // counts amplitudes where the others count decibels
    bool hasTone = false;
    bool hasVolume = false;
};

/// A pedal that holds what is louder than its threshold.
class PeakCompressor : public TableFx {
public:
    explicit PeakCompressor(const CompressorDesign& design);
    void onSampleRateChanged() override;

private:
    void apply(int, float) override;
    void run(std::span<float> block) noexcept override;

    const CompressorDesign& m_design;
    PeakRider m_rider;
    Glide m_pad;
    Glide m_level;
    FiltBiquad m_tone;
    KnobTaper m_volume;
};
