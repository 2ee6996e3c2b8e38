/*
 * Runs the bypass switch that effects share, along with default texts and the tempo. setEnabled()
 * only starts a fade-out; the later calls of process() carry it on, change the state at silence,
 * reset the effect if needed and fade in again. The sample rate must be set before
 * applySampleRate(), which sizes the ramp by it.
 */
#include "effects/frame/FxCommon.h"

#include <cmath>

#include "core/text/formatWide.h"

std::wstring FxCommon::getParameterText(int32_t index) { return text::tenths(getParameter(index)); }
std::wstring FxCommon::getParameterText(int32_t, float value) { return text::tenths(value); }
std::wstring FxCommon::getParameterName(int32_t index) { return formatWide(L"%d", index); }

void FxCommon::applySampleRate() {
    buildRamp();
    onSampleRateChanged();
}

void FxCommon::setTempo(float bpm) {
    // Written as a negation so that NaN is refused too, along with zero and negative tempos.
    if (!(bpm > 0.0f) || !std::isfinite(bpm)) return;
    if (bpm == m_fTempo) return;  // a new tempo takes the echoes of delays away
    m_fTempo = bpm;
    onTempoChanged();
}

// Even switching on fades out first, since the dry sound is playing until then. The request takes
// effect in fadeOut(), at silence.
void FxCommon::setEnabled(bool on) {
    m_bRequestedOn = on;
    m_bRampDown = true;
    m_bRampUp = false;
    m_iRampPos = static_cast<int32_t>(m_rampTable.size()) - 1;
}

// Bypasses at once, without a fade. The flag lets the next switch-on skip the reset, so the state
// of the effect survives.
void FxCommon::standBy() {
    m_bBypassed = m_standsBy = true;
    m_bRampDown = m_bRampUp = m_bRequestedOn = false;
}

void FxCommon::buildRamp() {
    const auto length = static_cast<float>(static_cast<double>(g_sampleRate.load()) * 0.003);
    // 144 samples at 48 kHz, 132 at 44.1 kHz, and never fewer than one, so the table isn't empty.
    const auto samples = static_cast<std::size_t>(std::max(1.0f, std::floor(length)));
    m_rampTable.resize(samples);
    for (std::size_t i = 0; i < samples; ++i) {
        m_rampTable[i] = static_cast<float>(i) / static_cast<float>(samples);
    }
    // A position left from a longer table would read past the end of a shorter one.
    m_iRampPos = static_cast<int32_t>(samples);
}

// Keeps a freshly started effect from being hit by a sudden full-level input. It has its own
// position because the output ramp runs beside it.
void FxCommon::fadeInput(float** in, int32_t frames, int32_t channels) noexcept {
    for (int32_t k = 0; k < frames; ++k) {
        if (m_iFadeInPos >= static_cast<int32_t>(m_rampTable.size())) {
            m_bFadeIn = false;
            m_bResetPending = false;
            return;
        }
        const float gain = m_rampTable[m_iFadeInPos++];
        for (int32_t c = 0; c < channels; ++c) in[c][k] *= gain;
    }
}

void FxCommon::rampOutput(float** out, int32_t frames, int32_t channels) noexcept {
    if (m_bRampDown) {
        fadeOut(out, frames, channels);
    } else {
        fadeIn(out, frames, channels);
    }
    // Runs after the fade has silenced the rest of the block, so the reset can't be heard.
    if (m_bResetPending) {
        m_bResetPending = false;
        reset();
    }
}

void FxCommon::fadeOut(float** out, int32_t frames, int32_t channels) noexcept {
    for (int32_t k = 0; k < frames; ++k) {
        if (m_iRampPos < 1) {
            // The rest of the block stays silent, so the new state begins with the next one. The
            // position is now 0, where fadeIn() starts.
            for (int32_t c = 0; c < channels; ++c) std::fill(out[c] + k, out[c] + frames, 0.0f);
            m_bRampDown = false;
            m_bRampUp = true;
            m_bBypassed = !m_bRequestedOn;
            // Must be read before the flag is cleared below. Only switching on from standby skips
            // the reset.
            m_bResetPending = !(m_bRequestedOn && m_standsBy);
            m_standsBy = false;
            if (m_bRequestedOn) {
                m_bFadeIn = true;
                m_iFadeInPos = 0;
            }
            return;
        }
        const float gain = m_rampTable[--m_iRampPos];
        for (int32_t c = 0; c < channels; ++c) out[c][k] *= gain;
    }
}

void FxCommon::fadeIn(float** out, int32_t frames, int32_t channels) noexcept {
    for (int32_t k = 0; k < frames; ++k) {
        // Once the table is used up, the remaining samples keep their full level.
        if (m_iRampPos >= static_cast<int32_t>(m_rampTable.size())) {
            m_bRampUp = false;
            m_bResetPending = false;
            return;
        }
        const float gain = m_rampTable[m_iRampPos++];
        for (int32_t c = 0; c < channels; ++c) out[c][k] *= gain;
    }
}
