#pragma once

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/envelopes/Glide.h"
#include "effects/circuit/CircuitStage.h"
#include "effects/circuit/CurveGlide.h"

/// The waveshaper with five clipping curves that stage::pedalClipper describes.
class PedalClipper : public CircuitStage {
public:
    enum Type { Triode, Diodes, Germanium, HardDiodes, Choking };

    PedalClipper();
    void set(const StageNumbers& n) noexcept override;
    void reset() noexcept override { m_loudness = 0.0f; }
    void run(CircuitSignal& signal) noexcept override;

private:
    struct Curve {
        int type = Triode;
        float bias = 0.0f;
        AudioNonLinearCurve triode;
    };

    void bend(const Curve& curve, std::span<float> sound) noexcept;
    void choke(std::span<float> sound, float bias) noexcept;

    int m_type = Triode;
    CurveGlide<Curve> m_curve;
    Glide m_drive;
    Glide m_level;
    float m_loudness = 0.0f;  // mean amplitude
    float m_loudnessShare = 0.0f;
};
