#pragma once

#include <array>

#include "dsp/amp/AudioNonLinearCurve.h"
#include "dsp/fades/Crossfade.h"
#include "effects/circuit/CircuitStage.h"

/// The waveshaper with five clipping curves that stage::pedalClipper describes.
class PedalClipper : public CurveStage {
public:
    enum Type { Triode, Diodes, Germanium, HardDiodes, Choking };

    using CurveStage::CurveStage;
    void set(const StageNumbers& n) noexcept override;
    void clear() noexcept override {
        m_curve.clear();
        m_loudness = 0.0f;
    }
    void run(CircuitSignal& signal) noexcept override;

private:
    // The gains belong to the curve: those of one clipper would make another deafening.
    struct Curve {
        int type = Triode;
        float drive = 1.0f;
        float bias = 0.0f;
        float level = 1.0f;
        AudioNonLinearCurve triode;
        bool operator==(const Curve&) const = default;
    };
    static constexpr std::size_t kChunk = Crossfade<Curve>::kLongest;
    using Chunk = std::array<float, kChunk>;

    void follow(std::span<const float> sound, Chunk& loudness) noexcept;
    void clip(const Curve& curve, SampleBefore& before, std::span<float> sound,
              const Chunk& loudness) const noexcept;

    Crossfade<Curve, SampleBefore> m_curve;
    bool m_follows = false;
    float m_loudness = 0.0f;  // mean amplitude
    float m_share = 0.0f;     // of the way to it in a sample
};
