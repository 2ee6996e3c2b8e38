/*
 * Plays a line backwards, either with one reader that crossfades back to the newest sound or with
 * two readers under overlapping windows. The line is written forwards while a reader runs
 * backwards, so an age grows by two with each frame. The single reader counts the frames to its
 * next change: ready() ends each part there, and playBack() then starts the crossfade, so both
 * must see the same state. The two readers swap roles only in move(), as a step begins.
 */
#include "effects/delay/lines/ReverseLine.h"

#include <cmath>

#include "dsp/math/sine.h"
#include "dsp/sampleRate.h"

void ReverseLine::clear() noexcept {
    EchoTape::clear();
    m_age = m_toFade = 0;
}

void ReverseLine::setTarget(double distance) noexcept {
    const auto seam = std::max(1, static_cast<int32_t>(0.003 * g_sampleRate));
    if (seam != m_seam) m_toFade = 0;
    m_seam = seam;
    // The old chunk is read on during the crossfade, which ages it by another 2 * m_seam, and the
    // line must still hold that.
    const double longest = line().length() - 2.0 * (m_seam + kStepFrames);
    m_target = static_cast<float>(std::min(std::max(2.0 * m_seam, distance), longest));
}

void ReverseLine::move(double, double) noexcept {
    constexpr double kKept = 0.99840124;  // of the way after a step, at 0.00005 a sample
    if (isSilent()) {
        m_distance = m_target;
    } else if (!isFadingOut()) {
        m_distance = m_target + (m_distance - m_target) * kKept;
    }
}

int32_t ReverseLine::framesToChange() const noexcept {
    if (m_toFade > 0) return m_toFade;
    // Rounded up: at age 264 and distance 1001, (1001 - 264 + 1) / 2 = 369 frames bring the age to
    // 1002. If the distance has shrunk below the age, the result is 0 and the crossfade is due at
    // once.
    const int32_t toBoundary = (static_cast<int32_t>(std::ceil(m_distance)) - m_age + 1) / 2;
    return toBoundary > 0 ? toBoundary : 0;
}

int ReverseLine::ready(int, std::size_t wanted) const noexcept {
    const int32_t frames = framesToChange();
    return std::min(static_cast<int>(wanted), frames > 0 ? frames : m_seam);
}

void ReverseLine::playBack(std::span<float> echoes, int) noexcept {
    if (framesToChange() == 0) m_toFade = m_seam;
    readBackwards(m_age, echoes);
    m_age += 2 * static_cast<int32_t>(echoes.size());
    if (m_toFade > 0) playSeam(echoes);
}

void ReverseLine::playSeam(std::span<float> echoes) noexcept {
    StepSound next(echoes.size());
    readBackwards(2 * (m_seam - m_toFade), next);
    const auto seam = static_cast<float>(m_seam);
    for (std::size_t i = 0; i < echoes.size(); ++i) {
        const auto left = static_cast<float>(m_toFade--);
        echoes[i] = ((left - 1.0f) * echoes[i] + (seam - left) * next[i]) / seam;
    }
    // The new reader started at age 0 and has run for m_seam frames by now.
    if (m_toFade == 0) m_age = 2 * m_seam;
}

void SwellLine::setTarget(double chunk) noexcept {
    // A reader lives for two halves of a chunk and is twice the chunk behind at its end, hence
    // half the line. With steps of 32 frames, a chunk of 22050 samples gives 22050 / 64 = 344.5,
    // so 345 steps.
    const double held = std::min(chunk, 0.5 * line().length() - 2.0 * kStepFrames);
    m_targetSteps = std::max(1, static_cast<int>(std::lround(held / (2 * kStepFrames))));
}

void SwellLine::move(double, double) noexcept {
    // The ages move before the roles change, so the rising reader hands on the age at which this
    // step begins.
    m_rising.age += 2 * kStepFrames;
    m_falling.age += 2 * kStepFrames;
    if (m_done == m_steps || isSilent()) {
        m_falling.age = isSilent() ? 0 : m_rising.age;
        m_falling.window.startFrom(1.0f);
        m_rising.age = 0;
        m_rising.window.startFrom(0.0f);
        m_steps = m_targetSteps;
        m_done = 0;
    }
    const float turns = 0.5f * static_cast<float>(++m_done) / static_cast<float>(m_steps);
    m_rising.window.reach(0.5f - 0.5f * cosineOfTurns(turns));
    m_falling.window.reach(0.5f + 0.5f * cosineOfTurns(turns));
}

void SwellLine::playBack(std::span<float> echoes, int at) noexcept {
    StepSound falling(echoes.size());
    readBackwards(m_rising.age + 2 * at, echoes);
    readBackwards(m_falling.age + 2 * at, falling);
    scale(echoes, m_rising.window, at);
    addScaled(echoes, falling.data(), m_falling.window, at);
}
