/*
 * Makes a slow periodic wave. The setters note targets and shape; value, processSine and
 * processStereo glide the rate towards its target and turn the position m_left into a sample, and
 * advance then moves that position on. The shapes that are not sines read the period in samples
 * from m_period, so followRate must run before shapeAt. Setters that change the duty, the waveform
 * or the sample rate put -1 into m_period.rate, which makes followRate work it out again.
 */
#include "dsp/Lfo.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "dsp/sine.h"
#include "dsp/toInt.h"

void Lfo::setSampleRate(float rate) noexcept {
    m_sampleRate = rate;
    // Steps per sample that swing a pulse from -1 to 1 in 1 ms or in 70 ms: at 48000, 2 / 48 and 2
    // / 3360.
    m_fastEdge = 2.0f / (rate * 0.001f);
    m_slowEdge = 2.0f / (rate * 0.07f);
    m_period.rate = -1.0f;
    setSmoothingTime(m_smoothingMs);
}

void Lfo::setSmoothingTime(float ms) noexcept {
    m_smoothingMs = ms;
    const float samples = ms * m_sampleRate * 0.001f;
    // This is 1 - e^(-1 / samples), with its digits kept for long times: 10 ms at 48000 are 480
    // samples and give about 0.0021. A time of 0 jumps to the target at once.
    m_smoothing = samples > 0.0f ? -std::expm1(-1.0f / samples) : 1.0f;
}

void Lfo::setWaveform(int32_t code) noexcept {
    m_waveform = code >= 0 && code < WaveformCount ? code : Triangle;
    m_period.rate = -1.0f;
}

const wchar_t* Lfo::getWaveformName(int32_t code) noexcept {
    constexpr const wchar_t* names[WaveformCount] = {L"Triangle",      L"Sine",  L"Pulse",
                                                     L"Rounded Pulse", L"SawUp", L"SawDown",
                                                     L"Cosine",        L"Pulse", L"Rounded Pulse"};
    return code >= 0 && code < WaveformCount ? names[code] : L"??";
}

void Lfo::setPhaseOffset(float radians) noexcept {
    m_targetPhase = radians / (2.0f * std::numbers::pi_v<float>);
}

void Lfo::setDuty(float knob) noexcept {
    m_duty = 0.2f + 0.6f * knob;
    m_period.rate = -1.0f;
}

void Lfo::resetPhase() noexcept {
    m_left = 0;
    // Rate and depth glide up from 0 again, so the wave fades in.
    m_rate = 0.0f;
    m_depth = 0.0f;
}

float Lfo::duty() const noexcept {
    return m_waveform == SawUp ? 0.9f : m_waveform == SawDown ? 0.1f : m_duty;
}

void Lfo::followRate() noexcept {
    if (m_period.rate == m_rate) return;
    m_period.rate = m_rate;
    m_period.length = toInt(m_sampleRate / m_rate);  // at rate 0 as long as there is
    m_period.turn = toInt(static_cast<float>(m_period.length) * duty());
    m_period.rise = 2.0f / static_cast<float>(std::max(1, m_period.turn));
    m_period.fall = 2.0f / static_cast<float>(std::max(1, m_period.length - m_period.turn));
}

float Lfo::pulseAt(int32_t n, float& pulse) const noexcept {
    float edge = m_waveform == Pulse || m_waveform == RoundedPulse ? m_fastEdge : m_slowEdge;
    // Near either end the rounded pulse creeps at a fiftieth of the speed: at 48000, from 1 to 0.8
    // takes 240 samples, from there to -0.8 about 39.
    if (m_waveform == RoundedPulse && std::abs(pulse) >= 0.8f) edge *= 0.02f;
    return pulse = std::clamp(pulse + (n < m_period.turn ? -edge : edge), -1.0f, 1.0f);
}

float Lfo::shapeAt(int32_t n, float phase, float& pulse) const noexcept {
    const float turns = phase + m_rate * static_cast<float>(n) / m_sampleRate;
    if (m_waveform == Sine) return sineOfTurns(turns);
    if (m_waveform == Cosine) return cosineOfTurns(turns);

    const int32_t length = m_period.length;
    // The right channel's position may lie before or past the period: with length 100, -30 becomes
    // 70.
    if (length > 0 && (n < 0 || n >= length)) n = (n % length + length) % length;
    if (m_waveform != Triangle && m_waveform != SawUp && m_waveform != SawDown) {
        return pulseAt(n, pulse);
    }
    if (n < m_period.turn) return static_cast<float>(n) * m_period.rise - 1.0f;
    return 1.0f - static_cast<float>(n - m_period.turn) * m_period.fall;
}

float Lfo::value() noexcept {
    m_rate += (m_targetRate - m_rate) * 0.01f;
    m_depth += (m_targetDepth - m_depth) * 0.01f;
    followRate();
    return shapeAt(m_left, m_phase, m_leftPulse) * m_depth;
}

void Lfo::advance() noexcept {
    // Wraps when the next sample would complete the turn: at 2 Hz and 48000, 23999 goes back to 0.
    if (m_sampleRate <= m_rate * (static_cast<float>(m_left) + 1.0f)) {
        m_left = 0;
    } else if (m_rate > 0.0f && m_left < std::numeric_limits<int32_t>::max()) {
        ++m_left;
    }
}

void Lfo::process(float* out, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        out[i] = value();
        advance();
    }
}

void Lfo::processSine(float* out, int32_t frames) noexcept {
    // A cosine is a sine a quarter turn ahead. Depth plays no part in this form.
    const float quarter = m_waveform == Cosine ? 0.25f : 0.0f;
    for (int32_t i = 0; i < frames; ++i) {
        m_phase += (m_targetPhase - m_phase) * m_smoothing;
        m_rate += (m_targetRate - m_rate) * m_smoothing;
        const float turns = m_rate * static_cast<float>(m_left) / m_sampleRate;
        out[i] = sineOfTurns(m_phase + quarter + turns);
        advance();
    }
}

void Lfo::processStereo(float* left, float* right, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        m_rate += (m_targetRate - m_rate) * 0.001f;
        m_depth += (m_targetDepth - m_depth) * 0.01f;
        m_offset += (m_targetOffset - m_offset) * 0.001f;
        followRate();
        left[i] = shapeAt(m_left, m_phase, m_leftPulse) * m_depth;
        right[i] = shapeAt(m_right, 0.0f, m_rightPulse) * m_depth;
        advance();
        // The offset is a share of the period: 0.25 at 2 Hz and 48000 puts the right channel 6000
        // samples ahead.
        const float ahead = m_rate > 0.0f ? m_offset * m_sampleRate / m_rate : 0.0f;
        m_right = toInt(static_cast<float>(m_left) + ahead);
    }
}
