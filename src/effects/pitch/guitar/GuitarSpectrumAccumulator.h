#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "dsp/fft/FftHelper.h"
#include "dsp/resampling/LinearResampler.h"

/// The rate on whose bins the spectra of guitars are kept, whatever the rate of the sound.
inline constexpr float kGuitarSpectrumRate = 44100.0f;
/// Linear magnitudes, 10.77 Hz apart.
using GuitarSpectrum = std::array<float, 2048>;

/// Cuts a stream into frames that overlap by half, and transforms them through a Hann window.
template <std::size_t Bins>
class HalfOverlapSpectra {
public:
    HalfOverlapSpectra() { m_fft.setup(2 * Bins, FftHelper::Hann); }
    void reset() noexcept { m_frame = {}, m_filled = 0; }

    /// Calls `onFrame` with the magnitudes of each frame that becomes complete.
    template <class OnFrame>
    void add(std::span<const float> sound, OnFrame&& onFrame) noexcept {
        while (!sound.empty()) {
            const std::size_t taken = std::min(Bins - m_filled, sound.size());
            std::copy_n(sound.begin(), taken, m_frame.begin() + Bins + m_filled);
            sound = sound.subspan(taken);
            m_filled = (m_filled + taken) % Bins;
            if (m_filled != 0) return;
            std::array<float, Bins> magnitudes;
            m_fft.forward(m_frame.data());
            m_fft.getMagnitudes(magnitudes.data(), Bins);
            std::copy_n(m_frame.begin() + Bins, Bins, m_frame.begin());
            onFrame(magnitudes);
        }
    }

private:
    FftHelper m_fft;
    std::array<float, 2 * Bins> m_frame = {};
    std::size_t m_filled = 0;  // of the newer half
};

/// Keeps the highest magnitude that each bin has had.
class GuitarSpectrumAccumulator {
public:
    void setSampleRate(float rate) noexcept;
    void reset() noexcept;
    /// At most 64 samples, at a rate from 8 kHz on.
    void addSamples(std::span<const float> sound) noexcept;
    const GuitarSpectrum& peakSpectrum() const noexcept { return m_peaks; }

private:
    LinearResampler m_resampler;
    HalfOverlapSpectra<2048> m_spectra;
    GuitarSpectrum m_peaks = {};
};
