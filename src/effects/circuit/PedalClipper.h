#pragma once

#include "dsp/AudioNonLinearCurve.h"
#include "dsp/Glide.h"
#include "effects/circuit/CircuitStage.h"

/// See stage::pedalClipper.
class PedalClipper : public CircuitStage {
public:
    enum Type { Triode, Diodes, Germanium, HardDiodes, Choking };

    PedalClipper();
    void set(const StageNumbers& n) noexcept override;
    void reset() noexcept override { m_loudness = 0.0f; }
    void run(CircuitSignal& signal) noexcept override;

private:
    void choke(std::span<float> sound) noexcept;

    int m_type = Triode;
    float m_bias = 0.0f;
    Glide m_drive;
    Glide m_level;
    AudioNonLinearCurve m_triode;
    float m_loudness = 0.0f;  // mean amplitude
    float m_loudnessShare = 0.0f;
};
