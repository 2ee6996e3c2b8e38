#pragma once

#include <span>

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"

// The curves of delays. A lopsided curve or sound makes DC, which a feedback loop would pile up: so
// each has a DC blocker behind it.

/// A triode before a delay line. It turns the sound upside down.
class TubeStage {
public:
    /// `tube` is a row of kPreampTubes.
    explicit TubeStage(int32_t tube = 0, float inputGain = 1.0f, float outputGain = 1.0f) noexcept;
    void onSampleRateChanged() noexcept;
    void clear() noexcept;
    void process(std::span<float> sound) noexcept;

private:
    FiltOnePole m_lowCut, m_dcBlock;
    AudioNonLinearCurve m_curve;
};

/// A curve inside a feedback loop: quiet sounds pass as they are, and nothing gets far above the
/// ceiling.
class SoftClipper {
public:
    /// A `bias` makes it lopsided like a tube, which adds even harmonics; 0.2 is plenty.
    void set(float ceiling, float bias = 0.0f) noexcept;
    /// Before each step of kStepFrames.
    void plan() noexcept { m_ceiling.plan(); }
    void process(std::span<float> sound, int at) noexcept;

private:
    Glide m_ceiling;
    float m_bias = 0.0f;
    FiltOnePole m_dcBlock;
};
