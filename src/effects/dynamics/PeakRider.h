#pragma once

#include <cstdint>
#include <optional>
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
        /// Above 0: the release time once the level has fallen to half of its last peak.
        float slowReleaseSeconds = 0.0f;
    };

    /// Again after a change of rate. Threshold, ratio and knee glide.
    void set(const Settings& to) noexcept;
    void process(std::span<float> block) noexcept { process(block, block.data()); }
    /// Turns the block down by the peaks of `key`, a side chain of the same length.
    void process(std::span<float> block, const float* key) noexcept;

    /// How loud the sound was at last.
    float level() const noexcept { return m_level.value(); }
    /// What a sound of this level is multiplied by.
    float gainAt(float level) const noexcept;
    /// The gain reduction of the last sample: 0 or less.
    float reductionDb() const noexcept;

private:
    static constexpr float kSeconds = 0.008f;  // of the glides: slow enough for 60 dB on one knob

    void follow(const float* key, std::span<float> levels) noexcept;
    void followInTwoStages(const float* key, std::span<float> levels) noexcept;

    Curve m_curve = Curve::Decibels;
    Glide m_threshold{kSeconds};  // in octaves of amplitude, or the amplitude itself
    Glide m_slope{kSeconds};      // 1 / ratio - 1
    Glide m_knee{kSeconds};       // in octaves of amplitude
    LevelMeter m_level;
    std::optional<LevelMeter> m_slowTimes;  // of the second stage of the release
    double m_releaseMark = 0.0;             // the level at which that begins
};
