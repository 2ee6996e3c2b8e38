#pragma once

#include <array>

#include "dsp/envelopes/KnobTaper.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/dynamics/PeakRider.h"
#include "effects/frame/TableFx.h"

/// Where the knobs of a compressor put it.
struct CompressorSettings {
    float thresholdDb = 0.0f;
    float ratio = 5.0f;
    float attackSeconds = 0.01f;
    float releaseSeconds = 0.25f;
    float level = 1.0f;               // gain behind it
    float pad = 1.0f;                 // gain in front of it
    float toneDb = 0.0f;              // of the highs, where there is a tone control
    float volume = 0.0f;              // where the tapered volume knob stands, if there is one
    float blend = 1.0f;               // the share of the compressed sound; the rest is dry
    float slowReleaseSeconds = 0.0f;  // as in PeakRider
};

struct CompressorDesign {
    using Knobs = std::array<float, 7>;  // from 0 to 1, whatever a preset says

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

protected:
    static constexpr std::size_t kLongest = 256;  // frames at a time

    /// For meters: the sound that the detector hears, and the sound that goes out.
    virtual void measureInput(std::span<const float>) noexcept {}
    virtual void measureOutput(std::span<const float>) noexcept {}
    float reductionDb() const noexcept { return m_rider.reductionDb(); }

private:
    void apply(int, float) override;
    void run(std::span<float> block) noexcept override;
    void runPart(std::span<float> part) noexcept;

    const CompressorDesign& m_design;
    PeakRider m_rider;
    Glide m_pad{0.03f};  // slow enough for the detector to keep up
    MixGlide m_mix;
    FiltBiquad m_tone;
    KnobTaper m_volume;
};
