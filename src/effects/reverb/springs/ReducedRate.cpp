/*
 * Carries sound between the program's sample rate and the fixed rate kRateHz. A new rate designs
 * one low-pass kernel for both directions; clear then restarts the filters and resamplers and puts
 * some silence in the waiting buffer. raise delivers exactly the number of frames asked for, keeps
 * any surplus for its next call and filters the result last.
 */
#include "effects/reverb/springs/ReducedRate.h"

#include <cmath>
#include <numeric>
#include <vector>

#include "dsp/fir/firDesign.h"
#include "dsp/sampleRate.h"

namespace {

/// A minimum-phase low-pass: flat to 10 kHz, 6.5 dB down at 11,025 Hz, and gone from 12 kHz on.
/// None for rates that have nothing up there.
std::vector<float> designKernel(float rateHz) {
    constexpr float kPassHz = 10700.0f, kStopHz = 11300.0f;
    if (rateHz <= 2.0f * kStopHz) return {};
    // The length grows with the rate to keep the slope about as steep in hertz, and it is always
    // odd: 127 taps at 44.1 kHz, 137 at 48 kHz.
    std::vector<float> taps(2 * static_cast<std::size_t>(64.0f * rateHz / 44100.0f) - 1);
    // Frequencies are shares of half the rate, so 1 is its upper end.
    const float frequencies[] = {0.0f, 2.0f * kPassHz / rateHz, 2.0f * kStopHz / rateHz, 1.0f};
    constexpr float kMagnitudes[] = {1.0f, 1.0f, 0.0f, 0.0f};
    FirFromMagnitude().design(frequencies, kMagnitudes, taps);
    std::vector<double> fine(taps.begin(), taps.end());
    MinimumPhase(fine, 32);
    // The sum of the taps is the gain at 0 Hz; dividing by it brings that to 1.
    const double gain = std::accumulate(fine.begin(), fine.end(), 0.0);
    std::ranges::transform(fine, taps.begin(),
                           [gain](double tap) { return static_cast<float>(tap / gain); });
    return taps;
}

}  // namespace

// For a filter designed at the program's rate but run at kRateHz, which shifts its frequencies by
// the ratio of the two. If the program runs at twice kRateHz, 1000 Hz must be asked for as 2000
// Hz.
float ReducedRate::designHz(float hz) noexcept { return hz * g_sampleRate / kRateHz; }

void ReducedRate::onSampleRateChanged() {
    const std::vector<float> kernel = designKernel(g_sampleRate);
    m_antiAlias = kernel.empty() ? Convolver() : Convolver(kernel);
    m_antiImage = m_antiAlias;
    clear();
}

void ReducedRate::clear() noexcept {
    m_antiAlias.clear();
    m_antiImage.clear();
    m_down = LinearResampler(g_sampleRate, kRateHz);
    m_up = LinearResampler(kRateHz, g_sampleRate);
    // Each way waits for the sample after the one that it needs.
    const auto latency = static_cast<std::size_t>(std::ceil(g_sampleRate / kRateHz)) + 2;
    m_waiting.fill(0.0f);
    // This silence is a reserve for calls in which the resampler gives fewer frames than are
    // wanted. The limit leaves at least half the buffer for new ones.
    m_waitingCount = std::min(latency, kMostFrames / 2);
}

void ReducedRate::raise(std::span<const float> reduced, std::span<float> out) noexcept {
    m_waitingCount += m_up.process(reduced, std::span(m_waiting).subspan(m_waitingCount));
    // The larger is taken first because the counts are unsigned: 100 waiting for 128 wanted leaves
    // 0 instead of wrapping round, and 130 leaves 2.
    m_waitingCount = std::max(m_waitingCount, out.size()) - out.size();
    std::copy_n(m_waiting.begin(), out.size(), out.begin());
    std::copy_n(m_waiting.begin() + out.size(), m_waitingCount, m_waiting.begin());
    m_antiImage.process(out);
}
