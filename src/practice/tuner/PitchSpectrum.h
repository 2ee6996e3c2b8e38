#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "core/AutoBuffer.h"
#include "dsp/fft/FftHelper.h"

/// One partial of what sounds.
struct SpectralPeak {
    float hz;
    float magnitude;
};

/// The spectrum of the last 0.7 seconds. How far the phase of a partial turned since the frame
/// before tells its frequency much more exactly than the 1.35 Hz between two bins.
class PitchSpectrum {
public:
    struct Thresholds {
        float faintest = 0.003f;  // magnitude of a peak
        float quietest = 0.05f;   // a frame with lower peaks isn't amplified any further
    };
    Thresholds thresholds;

    /// The only one that allocates.
    void setup(float sampleRate);
    /// How many samples each frame moves on by.
    int hop() const noexcept { return m_hop; }

    /// What sounded so far is over.
    void forget() noexcept {
        std::ranges::fill(m_history.span(), 0.0f);
        m_heard = 0;
    }
    /// Moves on by one hop.
    void analyse(std::span<const float> hop) noexcept;

    /// From low to high; the fundamental and its first harmonics are among them.
    std::span<const SpectralPeak> peaks() const noexcept { return {m_peaks.data(), m_peakCount}; }
    /// The loudest bin there, however faint.
    SpectralPeak peakNear(float hz) const noexcept;
    /// The exact frequency of a partial near this one. The spectrum knows it only when the whole
    /// frame has filled with the note.
    float refine(float hz) const noexcept;
    float loudest() const noexcept { return m_loudest; }

private:
    static constexpr int kFrame = 8192;
    static constexpr int kBins = 3072;

    void append(std::span<const float> hop) noexcept;
    void transform() noexcept;
    void findPeaks() noexcept;
    void dropHum() noexcept;
    float frequency(int bin) const noexcept;

    int m_decimation = 4;
    int m_hop = 2048;
    float m_binHz = 0.0f;
    int m_heard = 0;  // samples of the history since forget
    FftHelper m_fft;
    AutoBuffer m_window, m_history, m_magnitudes, m_phases, m_phasesBefore;
    std::array<SpectralPeak, 16> m_peaks;
    std::size_t m_peakCount = 0;
    float m_loudest = 0.0f;
};
