/*
 * Reads overlapping grains from a delay line at a changed speed and feeds them back into it.
 * processBlock cuts the sound into chunks of at most 32 frames that never cross the end of a
 * grain; startGrain places a new head there, and playChunk fades over to it from the old one.
 * onSampleRateChanged has to size the line before sound is processed.
 */
#include "effects/reverb/ambient/AmbientDelay.h"

#include <array>
#include <cmath>

#include "dsp/math/toInt.h"

namespace {

constexpr std::size_t kMostFrames = 32;

}  // namespace

void AmbientDelay::onSampleRateChanged() {
    m_line.resize(4.01f, g_sampleRate);
    m_dcBlock.setDcBlockCutoff(30.0f);
    m_highCut.setLowPassCutoff(6000.0f);
    clear();
}

void AmbientDelay::clear() noexcept {
    m_line.clear();
    m_dcBlock.clear();
    m_highCut.clear();
    m_grain = m_played = 0;
}

void AmbientDelay::setPitch(float semitones) noexcept { m_speed = std::exp2(semitones / 12.0f); }

void AmbientDelay::startGrain() noexcept {
    // At least 32 frames, so the fade is not zero when playChunk divides by it. With 0.3 seconds
    // at 48 kHz and no extra delay, the grain is 14400 frames, the fade 7200 and the delay 28800.
    m_grain = std::max<int32_t>(kMostFrames, toInt(m_grainSeconds * g_sampleRate));
    m_fade = std::min(m_grain / 2, toInt(0.25f * g_sampleRate));
    m_played = 0;
    m_before = m_now;
    // Far enough back that it never overtakes the end of the line, nor falls out of it.
    m_now.delay =
        std::min(2.0 * (m_grain + m_delaySeconds * g_sampleRate), m_line.length() - 2.0 - m_grain);
}

void AmbientDelay::Head::read(const DelayLine& line, float speed, std::span<float> out) noexcept {
    // At double speed the slope is -1: the delay shrinks by a frame for each frame played.
    const double slope = 1.0 - speed;
    line.readAhead(delay, slope, out);
    delay += slope * static_cast<double>(out.size());
}

void AmbientDelay::processBlock(std::span<float> sound) noexcept {
    m_dcBlock.processDcBlock(sound.data(), sound.data(), static_cast<int32_t>(sound.size()));
    while (!sound.empty()) {
        if (m_played >= m_grain) startGrain();
        const auto left = static_cast<std::size_t>(m_grain - m_played);
        const std::size_t frames = std::min({sound.size(), kMostFrames, left});
        playChunk(sound.first(frames));
        sound = sound.subspan(frames);
    }
}

void AmbientDelay::playChunk(std::span<float> sound) noexcept {
    std::array<float, kMostFrames> now, before = {}, written;
    m_now.read(m_line, m_speed, {now.data(), sound.size()});
    m_highCut.process(now.data(), now.data(), static_cast<int32_t>(sound.size()));
    if (m_played < m_fade) m_before.read(m_line, m_speed, {before.data(), sound.size()});

    const float step = 1.0f / static_cast<float>(m_fade);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const float share =
            std::min(1.0f, step * static_cast<float>(m_played + static_cast<int>(i)));
        // Has to come before the next line, which overwrites the input in sound.
        written[i] = sound[i] + m_feedback * now[i];
        sound[i] = m_dryGain * sound[i] + m_wetGain * (share * now[i] + (1.0f - share) * before[i]);
    }
    m_line.write({written.data(), sound.size()});
    m_played += static_cast<int32_t>(sound.size());
}
