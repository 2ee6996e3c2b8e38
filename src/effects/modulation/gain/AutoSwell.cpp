/*
 * Delays the sound by about 5 ms and fades it in from silence at each new pick. play() feeds two
 * envelopes with the undelayed input and lays the gain on the delayed sound. plan() compares the
 * envelopes, moves the fade on by a step and aims the gain.
 */
#include "effects/modulation/gain/AutoSwell.h"

#include <cmath>

namespace {
constexpr float kLateSeconds = 0.005f;
}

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
    m_line.resize(static_cast<int>(kLateSeconds * g_sampleRate) + 2 * kStepFrames);
    reset();
}

void AutoSwell::reset() {
    UnitFx::reset();
    m_line.clear();
    m_now.clear();
    m_before.clear();
    m_picked = m_sounds = false;
    m_way = 0.0f;
    m_gain.startFrom(0.0f);
}

void AutoSwell::plan() noexcept {
    const float level = m_now.getEnvelope();
    const bool picked = level > m_sound.threshold && level > 2.0f * m_before.getEnvelope();
    const float seconds = kStepFrames / g_sampleRate;
    // Only the first step of a pick restarts the fade. With a threshold of 0.01 the note lasts
    // until the level is below 0.005; a level in between changes nothing.
    if (picked && !m_picked) {
        m_way = 0.0f;
        m_sounds = true;
    } else if (level < 0.5f * m_sound.threshold) {
        m_sounds = false;
    }
    m_picked = picked;
    m_way = m_sounds ? std::min(1.0f, m_way + seconds / m_sound.attackSeconds)
                     : std::max(0.0f, m_way - seconds / 0.1f);
    // Its square is even to the ear. The fall to a new note takes 2 ms.
    m_gain.reach(std::lerp(m_gain.end(), m_way * m_way, 0.3f));
}

void AutoSwell::play(std::span<float> block, std::span<float>, int at) noexcept {
    std::array<float, kStepFrames> late{};
    const std::span<float> heard = std::span(late).first(block.size());
    // Reads before the write below, so the delay must be longer than a step.
    m_line.addTo(heard, std::max(kStepFrames + 3.0f, kLateSeconds * g_sampleRate), 0.0f, 1.0f);
    // Stored now, since the loop overwrites the block.
    m_line.write(block);
    for (std::size_t i = 0; i < block.size(); ++i) {
        m_now.processSample(block[i]);
        m_before.processSample(block[i]);
        block[i] = m_gain.at(at + static_cast<int>(i)) * heard[i];
    }
}
