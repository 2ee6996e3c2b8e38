#pragma once

#include <array>
#include <span>
#include <vector>

#include "dsp/fft/FftHelper.h"

/// The short-time Fourier transform of a phase vocoder for one channel, with identity phase locking
/// (Laroche and Dolson, 1999): the phase of each spectral peak is propagated from the peak that it
/// was in the frame before, and the bins around it turn with it.
class PeakLockedFrames {
public:
    static constexpr int kSize = 4096;
    static constexpr int kHop = 1024;  // of the synthesis

    PeakLockedFrames();
    void reset();

    /// Takes the frame that lies `analysisHop` samples after the last one, and gives the next
    /// samples that the overlap-add has finished. With `bypass` the hops are equal, and within four
    /// frames the sound comes out as it went in.
    void process(std::span<const float, kSize> frame, int analysisHop, bool bypass,
                 std::span<float, kHop> out);

private:
    static constexpr int kBins = kSize / 2;

    struct Peak {
        int bin;
        int regionEnd;   // the last bin that turns with it
        float phase;     // of the analysis
        float rotation;  // from there to the phase of the synthesis
    };

    void transform(int analysisHop, bool bypass);
    void findPeaks();
    void propagate(int analysisHop, bool bypass);

    FftHelper m_fft;
    std::array<float, kSize> m_window;
    std::array<float, kBins> m_magnitudes;
    std::array<float, kBins> m_phases;
    std::vector<Peak> m_peaks;
    std::vector<Peak> m_previousPeaks;
    std::array<float, kSize> m_frame;  // under the window of the analysis
    std::array<float, kSize> m_sum;
};
