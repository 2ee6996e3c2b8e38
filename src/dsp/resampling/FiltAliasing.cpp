#include "dsp/resampling/FiltAliasing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/fir/firBlock.h"

namespace {

/// A low-pass at the multiplied rate; all frequencies in Hz.
struct LowPassWish {
    int32_t taps;
    double cutoffHz;  // the response is down by 6 dB there
    double gain;      // at 0 Hz
};

/// 3 dB down at 15 kHz, 40 dB at 21 kHz. Below 40 kHz the corner moves down with the rate.
LowPassWish responseFor(double rate, int32_t factor) {
    if (rate < 27000.0) return {22, 0.5072 * rate, 1.0731};
    if (rate < 40000.0) return {32, 0.4356 * rate, 0.9257};
    const double highest = std::min(rate, 768000.0);
    if (factor == 3) return {static_cast<int32_t>(std::lround(highest / 1275.0)), 16161.0, 0.9943};
    return {2 * static_cast<int32_t>(std::lround(highest / 4000.0)), 16466.0, 1.0766};
}

/// A sine cardinal under a Kaiser window.
std::vector<float> design(const LowPassWish& response, double rate) {
    constexpr double steepness = 3.5;
    const double middle = (response.taps - 1) / 2.0;
    std::vector<double> taps(static_cast<std::size_t>(response.taps));
    double sum = 0.0;
    for (int32_t i = 0; i < response.taps; ++i) {
        const double at = i - middle;
        const double angle = 2.0 * std::numbers::pi * response.cutoffHz / rate * at;
        const double edge = at / middle;
        const double window = std::cyl_bessel_i(0.0, steepness * std::sqrt(1.0 - edge * edge));
        sum += taps[i] = (at == 0.0 ? 1.0 : std::sin(angle) / angle) * window;
    }
    std::vector<float> scaled;
    for (const double tap : taps) scaled.push_back(static_cast<float>(tap * response.gain / sum));
    return scaled;
}

/// The first half of the set that every model was voiced with, at 44.1 kHz and twice the rate.
constexpr float kVoiced[] = {-0.00465430319f, -0.00890082307f, -0.000577171682f, 0.0243903715f,
                             0.0419310294f,   0.0169252343f,   -0.0439268947f,   -0.0685074776f,
                             0.0196588282f,   0.203718409f,    0.358241469f};

std::vector<float> voicedTaps() {
    std::vector<float> taps(std::begin(kVoiced), std::end(kVoiced));
    taps.insert(taps.end(), std::rbegin(kVoiced), std::rend(kVoiced));
    return taps;
}

}  // namespace

void FiltAliasing::setOversampling(int32_t factor) {
    const double rate = g_sampleRate;
    m_factor = rate < 40000.0 ? 2 : factor;
    if (m_factor != 2 && m_factor != 3) return;
    m_taps = rate == 44100.0 && m_factor == 2
                 ? voicedTaps()
                 : design(responseFor(rate, m_factor), rate * m_factor);
    const std::size_t length = m_taps.size() - 1 + kChunk;
    if (m_line.size() != length) m_line.assign(length, 0.0f);
}

void FiltAliasing::makeUpForMean(float share) noexcept {
    // The mean of two samples is a filter, (1 + 1/z) / 2, and one of the factors that every
    // symmetric response of even length has: it divides out.
    double last = 0.0;
    for (float& tap : m_taps) tap = static_cast<float>(last = 2.0 * tap - last);
    m_taps.pop_back();
    // What is left lets the Nyquist frequency through, which would come down as a false bass.
    double highest = 0.0;
    for (const float tap : m_taps) highest = tap - highest;
    highest /= static_cast<double>(m_taps.size());
    for (float& tap : m_taps) {
        tap -= static_cast<float>(highest);
        highest = -highest;
    }
    const float blur = 0.125f * (1.0f - share);
    float before = 0.0f;
    for (std::size_t i = 0; i < m_taps.size(); ++i) {
        const float tap = m_taps[i], after = i + 1 < m_taps.size() ? m_taps[i + 1] : 0.0f;
        m_taps[i] += blur * (before + after - 2.0f * tap);
        before = tap;
    }
}

void FiltAliasing::process(const float* in, float* out, int32_t frames) noexcept {
    const auto count = static_cast<int32_t>(m_taps.size());
    float* const now = m_line.data() + count - 1;
    for (int32_t done = 0; done < frames; done += kChunk) {
        const int32_t length = std::min(kChunk, frames - done);
        std::copy_n(in + done, length, now);
        firBlock(m_taps.data(), count, now, out + done, length);
        std::copy_n(m_line.data() + length, count - 1, m_line.data());
    }
}

void FiltAliasing::clear() noexcept { std::ranges::fill(m_line, 0.0f); }
