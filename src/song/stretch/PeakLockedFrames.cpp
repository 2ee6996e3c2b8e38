/*
 * Turns frames taken at one hop into sound at another, by rotating the phases of their spectrum
 * and overlap-adding the results. Each frame is windowed, transformed, split into regions around
 * its peaks, rotated region by region and added to a running sum, whose first hop is then
 * finished. The peaks of the last frame are the state that the next one builds on, so frames have
 * to come in order, with reset() before a new sound.
 */
#include "song/stretch/PeakLockedFrames.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double kTurn = 2.0 * std::numbers::pi;
constexpr float kOverlapGain = 2.0f / 3.0f;  // four squared Hann windows add up to 1.5
constexpr double kUnwinding = kTurn / 8.0;   // for each frame, on the way into the bypass

double wrapped(double phase) { return phase - kTurn * std::round(phase / kTurn); }

}  // namespace

PeakLockedFrames::PeakLockedFrames() {
    m_fft.setup(kSize, FftHelper::Flat);
    for (int i = 0; float& weight : m_window) {
        // Divided by kSize and not by kSize - 1, so that the squared windows add up to a constant
        // at a hop of a quarter frame.
        weight = static_cast<float>(0.5 - 0.5 * std::cos(kTurn * i++ / kSize));
    }
    m_peaks.reserve(kBins);
    m_previousPeaks.reserve(kBins);
    reset();
}

void PeakLockedFrames::reset() {
    m_peaks.clear();
    m_sum.fill(0.0f);
}

void PeakLockedFrames::process(std::span<const float, kSize> frame, int analysisHop, bool bypass,
                               std::span<float, kHop> out) {
    std::ranges::transform(frame, m_window, m_frame.begin(), std::multiplies{});
    const auto isRotated = [](const Peak& peak) { return peak.rotation != 0.0f; };
    // With no rotation left the transform would change nothing, so it is skipped. Without peaks,
    // the first frame after the bypass starts with its own phases.
    if (bypass && std::ranges::none_of(m_peaks, isRotated)) {
        m_peaks.clear();
    } else {
        transform(analysisHop, bypass);
    }
    for (int i = 0; i < kSize; ++i) m_sum[i] += m_frame[i] * m_window[i] * kOverlapGain;
    std::copy_n(m_sum.begin(), kHop, out.begin());
    // The next frame starts one hop later, so nothing more is added to the samples just copied.
    std::fill(std::shift_left(m_sum.begin(), m_sum.end(), kHop), m_sum.end(), 0.0f);
}

void PeakLockedFrames::transform(int analysisHop, bool bypass) {
    m_fft.forward(m_frame.data());
    m_fft.getMagnitudes(m_magnitudes.data(), kBins);
    m_fft.getPhases(m_phases.data(), kBins);
    findPeaks();
    if (m_peaks.empty()) return m_frame.fill(0.0f);
    propagate(analysisHop, bypass);
    for (int bin = 0; const Peak& peak : m_peaks) {
        for (; bin <= peak.regionEnd; ++bin) m_phases[bin] += peak.rotation;
    }
    m_magnitudes[0] = 0.0f;  // it holds two real values, which can't be turned
    m_fft.setPolar(m_magnitudes.data(), m_phases.data(), kBins);
    m_fft.inverse(m_frame.data());
}

void PeakLockedFrames::findPeaks() {
    m_previousPeaks.swap(m_peaks);
    m_peaks.clear();
    for (int bin = 2; bin < kBins - 2; ++bin) {
        const float* const level = &m_magnitudes[bin];
        if (*level <= std::max({level[-2], level[-1], level[1], level[2]})) continue;
        // The border lies halfway: between peaks at bins 10 and 15, the first region ends at 12.
        // The last one reaches to kBins - 1, which also ends the search in propagate().
        if (!m_peaks.empty()) m_peaks.back().regionEnd = (m_peaks.back().bin + bin) / 2;
        m_peaks.push_back({bin, kBins - 1, m_phases[bin], 0.0f});
    }
}

void PeakLockedFrames::propagate(int analysisHop, bool bypass) {
    if (m_previousPeaks.empty()) return;  // a sound begins with its own phases
    auto before = m_previousPeaks.begin();
    for (Peak& peak : m_peaks) {
        while (before->regionEnd < peak.bin) ++before;
        // Under a window that peaks in the middle, neighbouring bins are half a turn apart.
        const double advance = peak.phase - before->phase + kTurn / 2.0 * (peak.bin - before->bin);
        // In radians. Bin 10 turns 2.5 times in a hop of 1024; the measured phases only tell how
        // far the true advance is from that.
        const double expected = kTurn * peak.bin * analysisHop / kSize;
        const double frequency = (expected + wrapped(advance - expected)) / analysisHop;
        // The synthesis moves on by kHop instead of analysisHop, and the peak turns on for the
        // difference. At a hop of 512, a frequency at the centre of bin 10 adds 1.25 turns, which
        // wrap to a quarter.
        double rotation = wrapped(before->rotation + frequency * (kHop - analysisHop));
        // A rotation is half a turn at most, so steps of an eighth bring it to exactly zero within
        // four frames.
        if (bypass) rotation -= std::clamp(rotation, -kUnwinding, kUnwinding);
        peak.rotation = static_cast<float>(rotation);
    }
}
