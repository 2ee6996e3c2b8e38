#pragma once

#include <cstdint>
#include <span>

#include "dsp/envelopes/Glide.h"
#include "dsp/envelopes/LevelMeter.h"

/// Follows the peaks of a sound, and turns it down while they are above the threshold.
class PeakRider {
public:
    // clang-format off
    enum class Curve : uint8_t {
        Decibels,    // `ratio` decibels more come out as one
        Knee,        // the same, but it bends within `kneeDb` around the threshold
        Amplitudes,  // `ratio` times as far above the threshold: eases in and never flattens
    };
    // clang-format on
    struct Settings {
        float thresholdDb;
        float ratio;
        float attackSeconds;
        float releaseSeconds;
        Curve curve = Curve::Decibels;
        float kneeDb = 0.0f;
    };

    PeakRider() { m_threshold.setShare(0.01f); }
    /// Again after a change of rate. The threshold glides.
    void set(const Settings& to) noexcept;
    void process(std::span<float> block) noexcept;

    /// How loud the sound was at last.
    float level() const noexcept { return m_level.value(); }
    /// What a sound of this level is multiplied by.
    float gainAt(float level) const noexcept;

private:
    void processPart(std::span<float> block) noexcept;

    Curve m_curve = Curve::Decibels;
    float m_ratio = 1.0f;
    float m_knee = 0.0f;  // in octaves of amplitude
    Glide m_threshold;    // in octaves of amplitude, or the amplitude itself
    LevelMeter m_level;
};
