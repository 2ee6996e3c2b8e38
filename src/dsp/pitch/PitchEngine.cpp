#include "dsp/pitch/PitchEngine.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/sine.h"

namespace {

constexpr float kRadians = 2.0f * std::numbers::pi_v<float>;
constexpr float kTurns = 1.0f / kRadians;

/// To between minus a half and a half turn.
inline float wrapped(float turns) noexcept {
    constexpr float toInteger = 12582912.0f;  // 1.5 * 2^23: its sum has no room for a fraction
    return turns - ((turns + toInteger) - toInteger);
}

/// How far each frequency turned between two frames `hop` apart tells where within its bin it is;
/// so far it has to turn in `stride` samples. Phases are in radians, `frame` is a power of two.
HOT_LOOP void propagate(const float* now, const float* before, float* turned, int bins, int frame,
                        int hop, int stride) noexcept {
    const float perFrame = 1.0f / static_cast<float>(frame);
    const float stretch = static_cast<float>(stride) / static_cast<float>(hop);
    for (int i = 0; i < bins; ++i) {
        const float expected = perFrame * static_cast<float>((i * hop) & (frame - 1));
        const float more = wrapped((now[i] - before[i]) * kTurns - expected);
        const float advance =
            perFrame * static_cast<float>((i * stride) & (frame - 1)) + stretch * more;
        turned[i] = kRadians * wrapped(turned[i] * kTurns + advance);
    }
}

HOT_LOOP void follow(const float* now, float* smoothed, int bins, float attack,
                     float release) noexcept {
    constexpr float kSilence = 1e-6f;
    for (int i = 0; i < bins; ++i) {
        const float was = smoothed[i];
        smoothed[i] = was + (now[i] > was ? (now[i] - was) * attack : (kSilence - was) * release);
    }
}

HOT_LOOP void blend(const float* before, const float* rise, float* now, int frames) noexcept {
    for (int i = 0; i < frames; ++i) now[i] = before[i] + rise[i] * (now[i] - before[i]);
}

}  // namespace

PitchEngine::PitchEngine(Form form) : m_form(form) {
    m_fft.setup(kFrame, FftHelper::Hann);
    reset();
}

void PitchEngine::reset() noexcept {
    m_shift = m_target;
    adoptShift();
    m_waitingCount = 0;
    m_heard = m_made = {};
    m_smoothed = m_before = m_turned = {};
    m_ready = {};
    m_read = 0;
    m_written = kLongestHop;  // so that there is always enough, whatever the blocks
}

void PitchEngine::setPitchShift(float semitones) noexcept {
    m_target = m_form == Upward ? std::clamp(semitones, 0.0f, 24.0f) : 0.0f;
}

void PitchEngine::adoptShift() noexcept {
    constexpr float kNear = 0.001f;
    m_shift += 0.1f * (m_target - m_shift);
    if (std::abs(m_target - m_shift) < kNear) m_shift = m_target;
    m_stride = static_cast<int32_t>(std::lround(std::exp2(m_shift / 12.0f) * kHop));
}

void PitchEngine::process(const float* in, float* out, int32_t frames) noexcept {
    for (int32_t done = 0, size; done < frames; done += size) {
        size = std::min(kHop, frames - done);
        std::copy_n(in + done, size, m_waiting.begin() + m_waitingCount);
        m_waitingCount += size;
        while (m_waitingCount >= m_stride) hop();
        for (int32_t i = 0; i < size; ++i) out[done + i] = m_ready[m_read++ % kReady];
    }
}

void PitchEngine::hop() noexcept {
    listen();
    resynthesise();
    fadeOver();
    for (int32_t i = 0; i < m_stride; ++i) m_ready[m_written++ % kReady] = m_made[i];
    // What is left waits at the front for the next frame.
    std::copy(m_made.begin() + m_stride, m_made.end(), m_made.begin());
    std::fill(m_made.end() - m_stride, m_made.end(), 0.0f);
    adoptShift();
}

void PitchEngine::listen() noexcept {
    std::copy(m_heard.begin() + kHop, m_heard.end(), m_heard.begin());
    const auto taken = static_cast<std::size_t>(m_stride);
    // Played faster: the pitch is up, and the time too short for now.
    m_resampler.resampleBlock({m_waiting.data(), taken}, {m_heard.end() - kHop, m_heard.end()});
    std::copy(m_waiting.begin() + m_stride, m_waiting.begin() + m_waitingCount, m_waiting.begin());
    m_waitingCount -= m_stride;
}

void PitchEngine::resynthesise() noexcept {
    m_fft.forward(m_heard.data());
    m_fft.getPhases(m_phases.data(), kBins);
    m_fft.getMagnitudes(m_magnitudes.data(), kBins);
    propagate(m_phases.data(), m_before.data(), m_turned.data(), kBins, kFrame, kHop, m_stride);
    m_turned[0] = 0.0f;
    m_before = m_phases;
    if (m_form == Spectral) {
        follow(m_magnitudes.data(), m_smoothed.data(), kBins, m_attack, m_release);
    }
    const Bins& magnitudes = m_form == Spectral ? m_smoothed : m_magnitudes;
    m_fft.setPolar(magnitudes.data(), m_turned.data(), kBins);
}

void PitchEngine::fadeOver() noexcept {
    const int32_t overlap = kFrame - m_stride;
    if (m_riseLength != overlap) {
        m_riseLength = overlap;
        const float step = 1.0f / static_cast<float>(2 * overlap - 1);
        for (int32_t i = 0; i < overlap; ++i) {
            m_rise[i] = 0.5f - 0.5f * cosineOfTurns(step * static_cast<float>(i));
        }
    }
    Frame fresh;
    m_fft.inverse(fresh.data());
    blend(m_made.data(), m_rise.data(), fresh.data(), overlap);
    m_made = fresh;
}
