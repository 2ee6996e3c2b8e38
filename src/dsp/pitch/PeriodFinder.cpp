/*
 * Finds the pitch of the latest kFrame samples by autocorrelation. hear slides new sound into the
 * frame; find transforms it, turns the spectrum into a correlation, and lets normalise and
 * firstHighPeak work on that. m_correlation first serves as scratch space for the magnitudes, so
 * they are copied out before the correlation overwrites them.
 */
#include "dsp/pitch/PeriodFinder.h"

#include <algorithm>
#include <cmath>

#include "dsp/math/hotLoop.h"
#include "dsp/sampleRate.h"

namespace {

constexpr float kLowestHz = 43.0f;
constexpr float kHighestHz = 2050.0f;
/// Peaks of the correlation are told apart where it falls below this.
constexpr float kValley = 0.3f;

HOT_LOOP void divideByRoot(float* values, const float* squares, int count) noexcept {
    for (int i = 0; i < count; ++i) values[i] /= std::sqrt(squares[i]);
}

}  // namespace

// Twice the frame, since without padding the end of the frame would wrap around and correlate with
// its beginning.
PeriodFinder::PeriodFinder() { m_fft.setup(2 * kFrame, FftHelper::Flat); }

// Moves the frame down and appends `sound`, which must not be longer than kFrame. The padding
// behind the frame stays untouched.
void PeriodFinder::hear(std::span<const float> sound) noexcept {
    const auto free =
        std::copy(m_padded.begin() + sound.size(), m_padded.begin() + kFrame, m_padded.begin());
    std::ranges::copy(sound, free);
}

std::optional<PeriodFinder::Note> PeriodFinder::find(std::span<float> magnitudes) noexcept {
    m_fft.forward(m_padded.data());
    if (!magnitudes.empty()) {
        // Every second bin of the padded frame is one of the frame itself.
        m_fft.getMagnitudes(m_correlation.data(), kFrame);
        for (std::size_t k = 0; k < magnitudes.size(); ++k) magnitudes[k] = m_correlation[2 * k];
    }
    m_fft.autocorrelate(m_correlation.data(), 2 * kFrame);
    constexpr float kSilence = 1e-9f;
    // Negated so that a NaN counts as silence too.
    if (!(m_correlation[0] > kSilence)) return std::nullopt;

    const float rate = g_sampleRate;
    // At 48 kHz the lowest pitch allows 1116 lags, if kLongestLag does.
    const int lags = std::min(kLongestLag, static_cast<int>(rate / kLowestHz));
    normalise(lags);
    return firstHighPeak(lags, rate);
}

// Divides each lag by the root of the energies of the two parts it compares, each a sample shorter
// per lag. Otherwise long lags, which overlap less, would look weaker than they are.
void PeriodFinder::normalise(int lags) noexcept {
    // Where a note begins, the older part holds nothing but rounding errors.
    const float floor = 1e-3f * m_correlation[0];
    float older = m_correlation[0] + floor, newer = older;
    std::array<float, kLongestLag> energies;
    for (int lag = 0; lag < lags; ++lag) {
        energies[lag] = older * newer;
        older -= m_padded[kFrame - 1 - lag] * m_padded[kFrame - 1 - lag];
        newer -= m_padded[lag] * m_padded[lag];
    }
    divideByRoot(m_correlation.data(), energies.data(), lags);
}

std::optional<PeriodFinder::Note> PeriodFinder::firstHighPeak(int lags, float rate) const noexcept {
    const float* const r = m_correlation.data();
    const float* const end = r + lags - 1;
    const auto isValley = [](float value) { return value < kValley; };
    // Skips the peak around lag 0, where any sound matches itself. Without a valley `highest`
    // stays 0 and there is no note.
    const float* const from = std::find_if(r, end, isValley);
    float highest = 0.0f;
    for (const float* at = from; at < end; ++at) highest = std::max(highest, *at);
    if (0.9f * highest < kValley) return std::nullopt;

    // Multiples of the period correlate as well as the period itself.
    const float* const rise = std::find_if(from, end, [&](float v) { return v >= 0.9f * highest; });
    // With peaks of 0.95 at lag 100 and 1.0 at lag 200, the bound is 0.9 and lag 100 wins.
    const float* const peak = std::max_element(rise, std::find_if(rise, end, isValley));
    // `end` stops one short of the last lag, so peak[1] is still a normalised value. Neighbours of
    // 0.8 and 0.9 around 1.0 bend by -0.3 and move the peak 0.17 lags later.
    const float bend = peak[-1] - 2.0f * peak[0] + peak[1];
    if (peak[1] > peak[0] || !(bend < 0.0f)) return std::nullopt;
    // Parabolic interpolation between the lags.
    const float lag = static_cast<float>(peak - r) + 0.5f * (peak[-1] - peak[1]) / bend;
    if (rate / lag > kHighestHz) return std::nullopt;
    return Note{rate / lag, *peak};
}
