/*
 * Turns sound into a spectrum of its loudest moments, and two such spectra into a filter. Samples
 * fill a frame; each full frame is windowed, transformed and added to a mean of 8, and each
 * finished mean can raise the peak of a bin. learnTone divides two spectra, evens out their levels
 * and designs minimum-phase taps from the result.
 */
#include "effects/builder/responses/ToneMatchAnalyzer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "dsp/fir/firDesign.h"

using Spectrum = ToneMatchAnalyzer::Spectrum;

ToneMatchAnalyzer::ToneMatchAnalyzer() {
    m_fft.setup(kFrame, FftHelper::Flat);
    for (int i = 0; i < kFrame; ++i) {
        // kBins is half a frame, so the cosine makes one full turn: the weight is 0.08 at the
        // start and 1 in the middle.
        m_window[i] = static_cast<float>(0.54 - 0.46 * std::cos(std::numbers::pi * i / kBins));
    }
    const float scale = 2.0f / std::accumulate(m_window.begin(), m_window.end(), 0.0f);
    for (float& weight : m_window) weight *= scale;
}

void ToneMatchAnalyzer::reset() noexcept {
    m_filled = m_summed = 0;
    m_sum = m_loudest = {};
}

void ToneMatchAnalyzer::analyse(std::span<const float> left,
                                std::span<const float> right) noexcept {
    for (std::size_t i = 0; i < left.size(); ++i) {
        // An empty right side means mono. A frame may fill over several calls, as m_filled lives
        // on between them.
        m_frame[m_filled++] = right.empty() ? left[i] : 0.5f * (left[i] + right[i]);
        if (m_filled == kFrame) finishFrame();
    }
}

void ToneMatchAnalyzer::finishFrame() noexcept {
    m_filled = 0;
    std::ranges::transform(m_frame, m_window, m_frame.begin(), std::multiplies<>());
    m_fft.forward(m_frame.data());
    Spectrum magnitudes;
    m_fft.getMagnitudes(magnitudes.data(), kBins);
    for (int k = 0; k < kBins; ++k) m_sum[k] += magnitudes[k] / kFramesPerMean;
    // Peaks change only after 8 frames, or 32768 samples; a shorter sound leaves them at zero.
    if (++m_summed < kFramesPerMean) return;
    for (int k = 0; k < kBins; ++k) m_loudest[k] = std::max(m_loudest[k], m_sum[k]);
    m_summed = 0;
    m_sum = {};
}

Spectrum toneRatio(const Spectrum& first, const Spectrum& second) {
    constexpr float kNothing = 1e-8f;
    Spectrum ratio;
    for (std::size_t k = 0; k < ratio.size(); ++k) {
        ratio[k] = first[k] > kNothing ? second[k] / first[k] : 1.0f;
    }
    return ratio;
}

std::vector<float> learnTone(const Spectrum& first, const Spectrum& second, float rateHz) {
    // In whole hertz: 48000 / 4096 gives 11, so 70 Hz falls in bin 6. At least 1, as binAt divides
    // by it.
    const int hzPerBin = std::max(1, static_cast<int>(rateHz) / (2 * ToneMatchAnalyzer::kBins));
    const auto binAt = [=](int hz) {
        return std::min(hz / hzPerBin, ToneMatchAnalyzer::kBins - 1);
    };
    // The level is that of what people hear best.
    const auto loudness = [&](const Spectrum& spectrum) {
        return std::accumulate(spectrum.begin() + binAt(70), spectrum.begin() + binAt(10000) + 1,
                               0.0f);
    };
    const float before = loudness(first), after = loudness(second);
    constexpr float kNothing = 1e-6f;
    // Written as negations so that NaN is refused too.
    if (!(before > kNothing) || !(after > kNothing)) return {};

    constexpr float kMostGain = 100.0f;  // what one sound lacks altogether can't be brought back
    Spectrum magnitudes = toneRatio(first, second), frequencies;
    for (std::size_t k = 0; k < magnitudes.size(); ++k) {
        // Takes out the difference in level: if the second sound is twice as loud throughout, 2 *
        // 1 / 2 leaves a gain of 1.
        magnitudes[k] = std::min(magnitudes[k] * before / after, kMostGain);
        frequencies[k] = static_cast<float>(k) / ToneMatchAnalyzer::kBins;
    }
    std::vector<float> taps(ToneMatchAnalyzer::kBins);
    FirFromMagnitude().design(frequencies, magnitudes, taps);
    std::vector<double> precise(taps.begin(), taps.end());
    MinimumPhase(precise);
    std::ranges::copy(precise, taps.begin());
    return taps;
}
