/*
 * Keeps what echo lines have in common: the recorded sound, a gate, a DC block and the feedback.
 * In each step plan() comes first, then read(), addFeedback() and write() for each stretch of it;
 * derived lines supply move() and playBack().
 */
#include "effects/delay/lines/EchoTape.h"

#include "dsp/envelopes/PeakMeter.h"
#include "dsp/math/toInt.h"
#include "dsp/sampleRate.h"

void EchoTape::resize(int32_t samples) {
    m_line.resize(samples);
    m_dcBlock.setHighPassCutoff(m_dcBlockHz);
    clear();
}

void EchoTape::resizeToSeconds(float seconds) { resize(toInt(seconds * g_sampleRate)); }

void EchoTape::erase(float gate) noexcept {
    m_line.clear();
    m_dcBlock.clear();
    m_lastEcho = 0.0f;
    m_silent = true;
    m_gate.setOn(true);
    m_gate.startFrom(gate);
}

void EchoTape::plan(double wobble, double sway) noexcept {
    // A finished fade-out empties the line and lets the gate open again from 0. This comes before
    // move(), which can then jump to its new place unheard.
    if (m_gate.hasArrivedAt(0.0f)) erase(0.0f);
    m_gate.plan();
    m_blocksDc.plan();
    move(wobble, sway);
}

void EchoTape::read(std::span<float> echoes, int at) noexcept {
    playBack(echoes, at);
    if (!m_blocksDc.restsAt(0.0f)) {
        // A copy from before the filter, to fade between the two while the block is switched on or
        // off.
        const StepSound unblocked(echoes);
        m_dcBlock.processHighPass(echoes.data(), echoes.data(), unblocked.frames());
        crossfade(echoes, unblocked.data(), m_blocksDc, at);
    }
    scale(echoes, m_gate, at);
}

void EchoTape::addFeedback(std::span<float> sound, const float* echoes, const Ramp& gain,
                           int at) noexcept {
    StepSound late(sound.size());
    // Feeds back one sample late: echoes a, b, c after z add z, a, b, and c waits for the next
    // call. Needs at least one sample.
    late[0] = m_lastEcho;
    std::copy_n(echoes, sound.size() - 1, late.begin() + 1);
    m_lastEcho = echoes[sound.size() - 1];
    addScaled(sound, late.data(), gain, at);
}

void EchoTape::write(std::span<float> sound, int at) noexcept {
    constexpr float kAudible = 1e-6f;
    scale(sound, m_gate, at);
    // Once something audible was written, this stays false until the next erase().
    if (m_silent) m_silent = peakOf(sound) <= kAudible;
    m_line.write(sound);
}

void EchoTape::readBackwards(int32_t age, std::span<float> out) const noexcept {
    if (age == 0) {  // that sample isn't written yet; every chunk begins silent
        out.front() = 0.0f;
        out = out.subspan(1);
        age = 1;
    }
    StepSound spare(out.size());
    const float* forwards = m_line.past(age - 1, spare);
    std::reverse_copy(forwards, forwards + out.size(), out.begin());
}
