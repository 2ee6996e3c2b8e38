#pragma once

#include <array>
#include <span>
#include <vector>

#include "dsp/fft/FftHelper.h"

/// Listens to a sound for as long as it takes to know its tone: the loudest that each frequency
/// gets, averaged over three quarters of a second.
class ToneMatchAnalyzer {
public:
    static constexpr int kBins = 2048;
    using Spectrum = std::array<float, kBins>;  // amplitudes; a sine of 1 reads 1

    ToneMatchAnalyzer();
    void reset() noexcept;
    /// One transform at most for each 4096 frames.
    void analyse(std::span<const float> left, std::span<const float> right) noexcept;
    const Spectrum& loudest() const noexcept { return m_loudest; }

private:
    static constexpr int kFrame = 2 * kBins;
    static constexpr int kFramesPerMean = 8;

    void finishFrame() noexcept;

    FftHelper m_fft;
    std::array<float, kFrame> m_window;  // scaled so that a sine of 1 reads 1
    std::array<float, kFrame> m_frame{};
    int m_filled = 0;
    Spectrum m_sum{};
    int m_summed = 0;
    Spectrum m_loudest{};
};

/// The filter that gives a sound of the first tone the second one: 2048 taps for `rateHz`. None
/// when either heard nothing.
std::vector<float> learnTone(const ToneMatchAnalyzer::Spectrum& first,
                             const ToneMatchAnalyzer::Spectrum& second, float rateHz);
/// How much louder each frequency of the second is; 1 where the first has nothing.
ToneMatchAnalyzer::Spectrum toneRatio(const ToneMatchAnalyzer::Spectrum& first,
                                      const ToneMatchAnalyzer::Spectrum& second);
