/*
 * Fades in each picked note: play feeds two envelope followers, and plan compares them once a step
 * to steer the gain that play applies.
 */
#include "effects/modulation/AutoSwell.h"

#include <cmath>

AutoSwell::AutoSwell(const SwellUnit& unit) : UnitFx(unit) {
    m_now.setAttack(1.0f);
    m_now.setRelease(60.0f);
    m_before.setAttack(60.0f);
    m_before.setRelease(60.0f);
    onSampleRateChanged();
    setDefaults();
}

void AutoSwell::onSampleRateChanged() {
    m_now.setSampleRate(g_sampleRate);
    m_before.setSampleRate(g_sampleRate);
    reset();
}

void AutoSwell::reset() {
    UnitFx::reset();
    m_now.clear();
    m_before.clear();
    m_sounds = false;
    m_way = 0.0f;
    m_gain.jumpTo(0.0f);
}

void AutoSwell::plan() noexcept {
    const float level = m_now.getEnvelope();
    // A pick must exceed both the threshold and twice the slower-rising follower, so a note that
    // merely rings on doesn't restart the swell.
    const bool picked = level > m_sound.threshold && level > 2.0f * m_before.getEnvelope();
    const float seconds = kStepFrames / g_sampleRate;
    if (picked) {
        m_way = 0.0f;
        m_sounds = true;
    } else if (level < 0.5f * m_sound.threshold) {
        // Between half the threshold and the threshold the state holds, so a decaying note doesn't
        // flicker.
        m_sounds = false;
    }
    m_way = m_sounds ? std::min(1.0f, m_way + seconds / m_sound.attackSeconds)
                     : std::max(0.0f, m_way - seconds / 0.1f);
    m_gain.follow(m_way * m_way, 0.3f);  // even to the ear; the fall to a new note takes 2 ms
}

void AutoSwell::play(std::span<float> block, std::span<float>, int at) noexcept {
    for (float& sample : block) {
        // Both followers hear the sample before the gain, so the swell doesn't disturb the
        // detection.
        m_now.processSample(sample);
        m_before.processSample(sample);
        sample *= m_gain.at(at++);
    }
}
