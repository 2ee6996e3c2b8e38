#pragma once

#include <array>
#include <optional>
#include <span>

#include "dsp/fft/FftHelper.h"

/// Finds the fundamental of a single note in the newest samples, by their autocorrelation. The
/// frame is padded with zeros, and each lag is normalised by the energy of the two parts that
/// overlap: so a long period counts as much as a short one, down to 43 Hz.
class PeriodFinder {
public:
    static constexpr int kFrame = 2048;

    struct Note {
        float hz;
        float clarity;  // the correlation at its period: 1 for a steady tone
    };

    /// Main thread.
    PeriodFinder();
    void clear() noexcept { m_padded = {}; }

    /// The newest samples, at most a frame of them.
    void hear(std::span<const float> sound) noexcept;
    /// At the current rate. None in silence and in noise. If given, `magnitudes` receives the
    /// spectrum of the frame without a window, kFrame / 2 bins of it.
    std::optional<Note> find(std::span<float> magnitudes = {}) noexcept;

private:
    static constexpr int kLongestLag = kFrame * 5 / 8;

    void normalise(int lags) noexcept;
    std::optional<Note> firstHighPeak(int lags, float rate) const noexcept;

    FftHelper m_fft;
    std::array<float, 2 * kFrame> m_padded = {};  // the frame, then zeros
    std::array<float, 2 * kFrame> m_correlation;
};
