#pragma once

#include "dsp/envelopes/LevelMeter.h"
#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/filters/FiltBiquad.h"
#include "dsp/filters/SweptFilter.h"
#include "effects/frame/TableFx.h"

/// Where the knobs of an envelope filter put it.
struct EnvelopeSettings {
    enum class Response { LowPass, BandPass, HighPass, Peak };

    Response response;
    float q;
    float detectorGain;
    float restHz;   // in silence
    float sweepHz;  // from there, at an envelope of 1; negative: down
    float wet = 1.0f;
    float dry = 0.0f;
};

struct EnvelopeDesign {
    using Knobs = std::array<float, 7>;  // from 0 to 1, whatever a preset says

    std::span<const ParamRow> controls;
    EnvelopeSettings (*settings)(const Knobs& knobs);
    float attackSeconds = 0.0159f;
    float releaseSeconds = 0.1224f;
    float mostEnvelope = 1.0f;  // a louder one sweeps no further
    float lowestHz = 100.0f;
    float peakLevel = 1.0f;  // gain behind the peak, which is 36 dB high
    /// What lies below 200 Hz goes round the filter, and the detector hears more of the middle.
    bool keepsLows = false;
};

/// A resonant filter that the playing sweeps.
class EnvelopeFilter final : public TableFx {
public:
    explicit EnvelopeFilter(const EnvelopeDesign& design);
    void onSampleRateChanged() override;

private:
    using Response = EnvelopeSettings::Response;

    void apply(int, float) override;
    void run(std::span<float> block) noexcept override;
    void runPart(std::span<float> sound) noexcept;
    void follow(std::span<const float> sound, SweptFilter::Curve& hz) noexcept;
    void sweep(Response response, SweptFilter& filter, std::span<float> sound,
               SweptFilter::Path& path) noexcept;

    const EnvelopeDesign& m_design;
    FiltBiquad m_emphasis, m_lowPass, m_highPass;
    LevelMeter m_envelope;
    Glide m_detectorGain, m_restHz, m_sweepHz, m_q;
    MixGlide m_mix;
    SweptFilter::Curve m_qs;
    Crossfade<Response, SweptFilter> m_filter;
};
