/*
 * Computes an LFO from a counter of samples since the start of the period. For each frame the rate
 * glides a step, the shape is read at the counter and scaled by the depth, except in processSine,
 * and then the counter advances. Sine and cosine need only an angle; the other shapes use a cached
 * period, and pulses also their previous value. The block methods work on a copy and store it at
 * the end, so that the next block goes on from there.
 */
#include "dsp/envelopes/Lfo.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "dsp/math/hotLoop.h"
#include "dsp/math/shareOfStep.h"
#include "dsp/math/sine.h"
#include "dsp/math/toInt.h"

namespace {

/// Angles become samples. Sines are worth the vectors.
HOT_LOOP void toSines(float* turns, const float* depths, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames; ++i) turns[i] = depths[i] * sineOfTurns(turns[i]);
}

/// Calls `fill(i)` for every frame, which leaves an angle in each channel and answers the depth;
/// the angles become sines of that depth.
template <class Fill>
void makeSines(std::initializer_list<float*> channels, int32_t frames, Fill&& fill) noexcept {
    // Angles are written first and turned into sines afterwards, so that the second loop carries
    // no state from frame to frame. 130 frames go as 64, 64 and 2.
    constexpr int32_t chunk = 64;
    float depths[chunk];
    for (int32_t done = 0; done < frames; done += chunk) {
        const int32_t length = std::min(chunk, frames - done);
        for (int32_t i = 0; i < length; ++i) depths[i] = fill(done + i);
        for (float* const channel : channels) toSines(channel + done, depths, length);
    }
}

}  // namespace

void Lfo::setSampleRate(float rate) noexcept {
    m_sampleRate = rate;
    m_fastEdge = 2.0f / (rate * 0.001f);
    m_slowEdge = 2.0f / (rate * 0.07f);
    // setRate() lets no negative rate in, so this makes followRate() compute the period anew.
    m_period.rate = -1.0f;
    setSmoothingTime(m_smoothingMs);
}

void Lfo::setSmoothingTime(float ms) noexcept {
    m_smoothingMs = ms;
    m_smoothing = shareOfStep(ms * m_sampleRate * 0.001f);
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
    m_phase.set(radians / (2.0f * std::numbers::pi_v<float>));
}

void Lfo::setDuty(float knob) noexcept {
    m_duty = 0.2f + 0.6f * knob;
    m_period.rate = -1.0f;
}

void Lfo::resetPhase() noexcept {
    m_left = 0;
    m_rate.startFrom(0.0f);
    m_depth.startFrom(0.0f);
}

float Lfo::duty() const noexcept {
    // The saws are triangles with a fixed turn, which the duty knob doesn't move.
    return m_waveform == SawUp ? 0.9f : m_waveform == SawDown ? 0.1f : m_duty;
}

// Computes anew only when the rate has changed, thus for each sample of a glide. At 44100 Hz, a
// rate of 2 and a duty of 0.5, the length is 22050, the turn 11025 and the rise 2 / 11025. The
// minimum of 1 prevents a division by zero.
void Lfo::followRate(float rate) noexcept {
    if (m_period.rate == rate) return;
    m_period.rate = rate;
    m_period.length = toInt(m_sampleRate / rate);  // at rate 0 as long as there is
    m_period.turn = toInt(static_cast<float>(m_period.length) * duty());
    m_period.rise = 2.0f / static_cast<float>(std::max(1, m_period.turn));
    m_period.fall = 2.0f / static_cast<float>(std::max(1, m_period.length - m_period.turn));
}

// Moves `pulse` by one edge step, so it must be called once per sample and channel: down before
// the turn, up after it. At 44100 Hz the fast edge is about 0.045 per sample. A rounded pulse is
// 50 times slower beyond 0.8, on the way out as well as back.
float Lfo::pulseAt(int32_t n, float& pulse) const noexcept {
    float edge = m_waveform == Pulse || m_waveform == RoundedPulse ? m_fastEdge : m_slowEdge;
    if (m_waveform == RoundedPulse && std::abs(pulse) >= 0.8f) edge *= 0.02f;
    return pulse = std::clamp(pulse + (n < m_period.turn ? -edge : edge), -1.0f, 1.0f);
}

float Lfo::turnsAt(int32_t n, float phase) const noexcept {
    const float start = m_waveform == Cosine ? phase + 0.25f : phase;
    return start + m_rate.value() * static_cast<float>(n) / m_sampleRate;
}

float Lfo::shapeAt(int32_t n, float phase, float& pulse) noexcept {
    if (isRound()) return sineOfTurns(turnsAt(n, phase));
    followRate(m_rate.value());
    const int32_t length = m_period.length;
    // The right side can lie past the end of the period, or before its start: -5 in a length of
    // 100 becomes 95. A remainder by 0 would be undefined.
    if (length > 0 && (n < 0 || n >= length)) n = (n % length + length) % length;
    if (m_waveform != Triangle && m_waveform != SawUp && m_waveform != SawDown) {
        return pulseAt(n, pulse);
    }
    if (n < m_period.turn) return static_cast<float>(n) * m_period.rise - 1.0f;
    return 1.0f - static_cast<float>(n - m_period.turn) * m_period.fall;
}

void Lfo::setShares(float ofRate, float ofDepth) noexcept {
    m_rate.setShare(ofRate);
    m_depth.setShare(ofDepth);
}

float Lfo::next() noexcept {
    m_rate.step();
    return shapeAt(m_left, m_phase.value(), m_leftPulse) * m_depth.step();
}

float Lfo::value() noexcept {
    setShares(0.01f, 0.01f);
    return next();
}

void Lfo::advance() noexcept {
    const float rate = m_rate.value();
    // The counter restarts at 0 without a remainder, so a period is a whole number of samples: at
    // 44100 Hz and a rate of 2 it runs from 0 to 22049.
    if (m_sampleRate <= rate * (static_cast<float>(m_left) + 1.0f)) {
        m_left = 0;
    } else if (rate > 0.0f && m_left < std::numeric_limits<int32_t>::max()) {
        ++m_left;
    }
}

void Lfo::process(float* out, int32_t frames) noexcept {
    setShares(0.01f, 0.01f);
    Lfo lfo = *this;  // in registers: `out` can't be this
    if (isRound()) {
        makeSines({out}, frames, [&](int32_t i) {
            lfo.m_rate.step();
            out[i] = lfo.turnsAt(lfo.m_left, lfo.m_phase.value());
            lfo.advance();
            return lfo.m_depth.step();
        });
    } else {
        for (int32_t i = 0; i < frames; ++i) {
            out[i] = lfo.next();
            lfo.advance();
        }
    }
    *this = lfo;
}

void Lfo::processSine(float* out, int32_t frames) noexcept {
    Lfo lfo = *this;
    if (!isRound()) lfo.m_waveform = Sine;
    lfo.m_phase.setShare(m_smoothing);
    lfo.m_rate.setShare(m_smoothing);
    makeSines({out}, frames, [&](int32_t i) {
        lfo.m_rate.step();
        out[i] = lfo.turnsAt(lfo.m_left, lfo.m_phase.step());
        lfo.advance();
        return 1.0f;
    });
    // Without this the copy back would replace the chosen waveform by a sine.
    lfo.m_waveform = m_waveform;
    *this = lfo;
}

/// The right side's place in the period, from that of the left.
void Lfo::lead() noexcept {
    const float rate = m_rate.value();
    // An offset of 0.25 at a rate of 2 and 44100 Hz is about 5512 samples. At rate 0 the offset's
    // glide waits.
    const float ahead = rate > 0.0f ? m_offset.step() * m_sampleRate / rate : 0.0f;
    m_right = toInt(static_cast<float>(m_left) + ahead);
}

void Lfo::processStereo(float* left, float* right, int32_t frames) noexcept {
    setShares(0.001f, 0.01f);
    m_offset.setShare(0.001f);
    Lfo lfo = *this;
    if (isRound()) {
        makeSines({left, right}, frames, [&](int32_t i) {
            lfo.m_rate.step();
            left[i] = lfo.turnsAt(lfo.m_left, lfo.m_phase.value());
            right[i] = lfo.turnsAt(lfo.m_right, 0.0f);
            lfo.advance();
            lfo.lead();
            return lfo.m_depth.step();
        });
    } else {
        for (int32_t i = 0; i < frames; ++i) {
            left[i] = lfo.next();
            // next() has already stepped rate and depth for this frame; a second step would make
            // them glide twice as fast and differ between the sides.
            right[i] = lfo.shapeAt(lfo.m_right, 0.0f, lfo.m_rightPulse) * lfo.m_depth.value();
            lfo.advance();
            lfo.lead();
        }
    }
    *this = lfo;
}
