/*
 * Renders a pattern of delay taps by adding interpolated, panned reads of the delay lines to the
 * sound. setTap() only stores a tap and marks a change. plan(), called before each step, turns the
 * stored taps into voices and starts a fade once the last one has ended. process() then plays the
 * current pattern alone, or both patterns while the fade runs. The lines must already hold the
 * step's frames when process() reads them.
 */
#include "effects/delay/patterns/TapPanner.h"

#include "dsp/math/hotLoop.h"

namespace {

using Voice = TapPanner::Voice;
using Spare = std::array<float, kStepFrames + 1>;  // one more sample, to interpolate with

HOT_LOOP void addMono(const Voice* voices, std::size_t count, const DelayLine& line,
                      float* __restrict out, std::size_t frames) noexcept {
    Spare spare;
    for (const Voice voice : std::span(voices, count)) {
        const float* x = line.past(voice.whole, {spare.data(), frames + 1});
        // x[i] is one sample older than x[i + 1]. A fraction of 0.25 gives the older sample a
        // quarter of the level and the newer one the rest.
        const float older = voice.level * voice.fraction, newer = voice.level - older;
        for (std::size_t i = 0; i < frames; ++i) out[i] += older * x[i] + newer * x[i + 1];
    }
}

HOT_LOOP void addStereo(const Voice* voices, std::size_t count, const DelayLine& leftLine,
                        const DelayLine& rightLine, float* __restrict left, float* __restrict right,
                        std::size_t frames) noexcept {
    Spare leftSpare, rightSpare;
    for (const Voice voice : std::span(voices, count)) {
        const float* x = leftLine.past(voice.whole, {leftSpare.data(), frames + 1});
        const float* y = rightLine.past(voice.whole, {rightSpare.data(), frames + 1});
        const float older = voice.level * voice.fraction, newer = voice.level - older;
        for (std::size_t i = 0; i < frames; ++i) {
            const float fromLeft = older * x[i] + newer * x[i + 1];
            const float fromRight = older * y[i] + newer * y[i + 1];
            // At a pan of 0.25 the left line stays whole and the right one stays by half, so its
            // other half is added to the left.
            left[i] += voice.staysLeft * fromLeft + (1.0f - voice.staysRight) * fromRight;
            right[i] += voice.staysRight * fromRight + (1.0f - voice.staysLeft) * fromLeft;
        }
    }
}

Voice voiceOf(const TapPanner::Tap& tap, const DelayLine& line) noexcept {
    // Leaves room for a step of frames and the extra sample that interpolation reads.
    const double longest = std::max(0, line.length() - kStepFrames - 2);
    const double delay = std::clamp(tap.delay, 0.0, longest);
    const auto whole = static_cast<int32_t>(delay);
    return {whole, static_cast<float>(delay - whole), tap.level,
            std::min(1.0f, 2.0f - 2.0f * tap.pan), std::min(1.0f, 2.0f * tap.pan)};
}

}  // namespace

void TapPanner::setTap(std::size_t index, const Tap& tap) noexcept {
    m_changed |= tap != m_taps[index];
    m_taps[index] = tap;
}

void TapPanner::plan(const DelayLine& line) noexcept {
    // A change during a fade waits for its end, since m_before can hold only one old pattern.
    // Changes made meanwhile arrive together.
    if (m_changed && m_arrival.hasArrived()) {
        m_changed = false;
        m_before = m_now;
        m_now.count = 0;
        for (const Tap& tap : m_taps) {
            if (tap.level != 0.0f) m_now.voices[m_now.count++] = voiceOf(tap, line);
        }
        m_arrival.startFrom(0.0f);
    }
    m_arrival.plan();
}

void TapPanner::Pattern::addTo(const DelayLine& leftLine, const DelayLine& rightLine,
                               std::span<float> left, std::span<float> right) const noexcept {
    if (right.empty()) return addMono(voices.data(), count, leftLine, left.data(), left.size());
    addStereo(voices.data(), count, leftLine, rightLine, left.data(), right.data(), left.size());
}

void TapPanner::process(const DelayLine& leftLine, const DelayLine& rightLine,
                        std::span<float> left, std::span<float> right, int at) const noexcept {
    if (m_arrival.restsAt(1.0f)) return m_now.addTo(leftLine, rightLine, left, right);
    // Copies are taken before anything is added, so both patterns start from the same sound.
    StepSound oldLeft(left), oldRight(right);
    m_before.addTo(leftLine, rightLine, oldLeft, oldRight);
    m_now.addTo(leftLine, rightLine, left, right);
    crossfade(left, oldLeft.data(), m_arrival, at);
    crossfade(right, oldRight.data(), m_arrival, at);
}
