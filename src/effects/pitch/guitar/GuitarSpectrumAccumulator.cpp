/*
 * Converts sound to the common rate and keeps, bin by bin, the maximum over its half-overlapping
 * frames until the next reset.
 */
#include "effects/pitch/guitar/GuitarSpectrumAccumulator.h"

void GuitarSpectrumAccumulator::setSampleRate(float rate) noexcept {
    m_resampler.setParameter(LinearResampler::Ratio, kGuitarSpectrumRate / rate);
}

void GuitarSpectrumAccumulator::reset() noexcept {
    m_spectra.reset();
    m_peaks = {};
}

void GuitarSpectrumAccumulator::addSamples(std::span<const float> sound) noexcept {
    // Large enough for the longest result: 64 samples at 8 kHz become about 353 at 44.1 kHz.
    std::array<float, 384> converted;
    const auto count = static_cast<std::size_t>(m_resampler.process(sound, converted));
    m_spectra.add({converted.data(), count}, [this](const GuitarSpectrum& magnitudes) {
        std::ranges::transform(m_peaks, magnitudes, m_peaks.begin(),
                               [](float peak, float now) { return std::max(peak, now); });
    });
}
