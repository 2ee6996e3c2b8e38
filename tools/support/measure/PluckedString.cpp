#include "measure/PluckedString.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kScaleMm = 628.0f;
constexpr float kPickMm = 110.0f;  // from the bridge
constexpr float kPickupMm = 45.0f;
constexpr float kCoilMm = 9.0f;  // half the way between the two coils
constexpr float kBrightHz = 3000.0f;
constexpr float kScratchSeconds = 0.02f;

/// A step from 0 to 1 at time 0, as soft as the tip of a pick.
float softStep(float seconds) {
    constexpr float kSoft = 0.00018f;
    const float x = std::clamp(seconds / kSoft + 0.5f, 0.0f, 1.0f);
    return 0.5f - 0.5f * std::cos(kPi * x);
}

/// Gain once round a loop of hz that dies away by 60 dB in `seconds`.
float gainPerTurn(float hz, float seconds) { return std::pow(10.0f, -3.0f / (hz * seconds)); }

}  // namespace

PluckedString::PluckedString(float openHz, int fret, float strength, bool muted, float sampleRate)
    : m_openHz(openHz),
      m_rate(sampleRate),
      m_strength(strength),
      m_hz(openHz * std::exp2(static_cast<float>(fret) / 12.0f)) {
    const float seconds = muted ? 0.35f : 9.0f * std::sqrt(82.0f / m_hz);
    const float brightSeconds = muted ? 0.05f : 1.6f * std::sqrt(82.0f / m_hz);
    m_swings[0].init(m_hz, seconds, brightSeconds, sampleRate);
    m_swings[1].init(m_hz * 1.0006f, 0.6f * seconds, 0.8f * brightSeconds, sampleRate);
}

void PluckedString::Swing::init(float hz, float seconds, float brightSeconds, float sampleRate) {
    // A one-pole low-pass that has lost as much at kBrightHz as the highs shall lose in a turn.
    const float ratio = gainPerTurn(hz, brightSeconds) / gainPerTurn(hz, seconds);
    const float square = ratio * ratio;
    const float half = 1.0f - square * std::cos(2.0f * kPi * kBrightHz / sampleRate);
    const float rest = 1.0f - square;
    loss = (half - std::sqrt(half * half - rest * rest)) / rest;
    gain = gainPerTurn(hz, seconds);

    const float w = 2.0f * kPi * hz / sampleRate;
    const float lossDelay = std::atan2(loss * std::sin(w), 1.0f - loss * std::cos(w)) / w;
    const float length = sampleRate / hz - lossDelay;
    const float whole = std::floor(length - 0.3f);
    fraction = (1.0f - (length - whole)) / (1.0f + (length - whole));
    delay.assign(static_cast<std::size_t>(whole), 0.0f);
}

float PluckedString::Swing::next(float pulse) noexcept {
    const float back = delay[at];
    const float tuned = fraction * (back - allpassOut) + allpassIn;
    allpassIn = back;
    allpassOut = tuned;
    last = gain * (1.0f - loss) * tuned + loss * last;
    delay[at] = pulse + last;
    at = at + 1 == delay.size() ? 0 : at + 1;
    return pulse + last;
}

/// What the pick sends past the two coils, first on the way to the bridge, then back from it.
float PluckedString::pulse(int frame) noexcept {
    const float t = static_cast<float>(frame) / m_rate - 0.001f;
    if (t > kScratchSeconds) return 0.0f;
    const float perMm = 1.0f / (kScaleMm * m_openHz);
    float sum = 0.0f;
    for (const float coil : {-kCoilMm, kCoilMm}) {
        for (const float sign : {1.0f, -1.0f}) {
            const float at = t - 0.5f * (coil + sign * kPickupMm) * perMm;
            sum += 0.5f * sign * (softStep(at) - softStep(at - kPickMm * perMm));
        }
    }
    m_noise = m_noise * 1664525u + 1013904223u;
    const float noise = static_cast<float>(m_noise >> 8) / 8388608.0f - 1.0f;
    const float scratch = t < 0.0f ? 0.0f : 0.05f * noise * std::exp(-t / 0.003f);
    return m_strength * (sum + scratch);
}

void PluckedString::addTo(std::span<float> out, float seconds) {
    const auto stop = static_cast<std::size_t>(seconds * m_rate);
    const auto end = std::min(out.size(), stop + static_cast<std::size_t>(0.3f * m_rate));
    for (std::size_t i = 0; i < end; ++i) {
        if (i == stop) {
            for (Swing& swing : m_swings) swing.gain *= gainPerTurn(m_hz, 0.15f);
        }
        const float pick = pulse(static_cast<int>(i));
        out[i] += 0.7f * m_swings[0].next(pick) + 0.3f * m_swings[1].next(pick);
    }
}
