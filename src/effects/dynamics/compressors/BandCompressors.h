#pragma once

#include <array>

#include "dsp/filters/FiltBiquad.h"
#include "effects/dynamics/PeakRider.h"

/// Splits the sound into bands, from the lowest up, and compresses each on its own. A band is the
/// difference of two low-passes, so bands that are left alone add up to the input.
class BandCompressors {
public:
    static constexpr int kMostBands = 4;

    explicit BandCompressors(int count) noexcept : m_count(count) {}

    /// Where this band meets the next. All settings again after a change of rate.
    void setCrossover(int band, float hz) noexcept;
    void set(int band, const PeakRider::Settings& settings, float makeUpGain) noexcept {
        m_bands[band].rider.set(settings);
        m_bands[band].gain.set(makeUpGain);
    }
    float reductionDb(int band) const noexcept { return m_bands[band].rider.reductionDb(); }

    void process(std::span<float> block) noexcept;

private:
    static constexpr std::size_t kLongest = 256;

    struct Band {
        FiltBiquad crossover;
        PeakRider rider;
        Glide gain;
    };

    void processPart(std::span<float> sound) noexcept;

    int m_count;
    std::array<Band, kMostBands> m_bands;
};
