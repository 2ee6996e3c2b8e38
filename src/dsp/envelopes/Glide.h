#pragma once

#include <algorithm>
#include <span>

#include "dsp/envelopes/Ramp.h"

/// The parameter smoother: a gain, a frequency or a delay that follows its knob without a click.
/// Two one-pole smoothers in a row go a step at the control rate, and a line joins the steps, so
/// the way takes the same time whatever the blocks. Until it is first heard it is at its target.
class Glide {
public:
    /// The time constant: 60 % of the way after so long, 99 % after three times as long.
    Glide(float seconds = 0.004f) noexcept : m_seconds(seconds) {}

    void set(float target) noexcept {
        const float further = m_wasHeard ? m_target - target : 0.0f;
        m_ahead += further;
        m_left += further;
        m_target = target;
    }
    /// Is at its target, as if it was never heard.
    void arrive() noexcept {
        m_ahead = m_left = 0.0f;
        m_at = 0;
        m_wasHeard = false;
    }
    /// Goes on from here to the target.
    void startFrom(float value) noexcept {
        m_ahead = m_left = value - m_target;
        m_line.startFrom(value);
        m_at = 0;
        m_wasHeard = true;
    }

    // For effects that step (SteppedFx).

    /// Before each step: the line to its end.
    const Ramp& plan() noexcept;
    operator const Ramp&() const noexcept { return m_line; }
    float at(int frame) const noexcept { return m_line.at(frame); }

    // For effects that work by blocks, wherever these begin.

    /// Writes the next values.
    void fill(std::span<float> values) noexcept;
    /// Multiplies each sample by the next value.
    void scale(std::span<float> block) noexcept;
    /// The same for two channels; `right` may be empty.
    void scale(std::span<float> left, std::span<float> right) noexcept;
    /// Adds the scaled `in` to the block.
    void addTo(std::span<float> block, const float* in) noexcept;
    /// Calls `work(part)` for each part of the block in which the line is straight: up to the end
    /// of a step while it moves, all of it at rest. For filters that are designed from value().
    template <class Work>
    void inSteps(std::span<float> block, Work&& work) noexcept;
    /// It stands still at this value: a gain of 1 or 0 can be left out. That counts as heard, so it
    /// glides to what is set next.
    bool restsAt(float value) noexcept { return hasArrived() && m_target == value; }
    bool isSilent() noexcept { return restsAt(0.0f); }

    float target() const noexcept { return m_target; }
    float value() const noexcept { return m_target + m_left; }

private:
    bool hasArrived() noexcept;

    float m_seconds;
    float m_target = 0.0f;
    // The ways that are left, of the first smoother and of the second. Kept apart from the target,
    // so that rounding can't hold them up.
    float m_ahead = 0.0f;
    float m_left = 0.0f;
    Ramp m_line;
    int m_at = 0;  // in the step, for blocks
    bool m_wasHeard = false;
};

template <class Work>
void Glide::inSteps(std::span<float> block, Work&& work) noexcept {
    while (!block.empty()) {
        if (m_at == 0) plan();
        const bool isStill = m_at == 0 && m_left == 0.0f && m_ahead == 0.0f;
        const std::size_t most =
            isStill ? block.size() : static_cast<std::size_t>(kStepFrames - m_at);
        const std::span<float> part = block.first(std::min(most, block.size()));
        work(part);
        if (!isStill) m_at = (m_at + static_cast<int>(part.size())) % kStepFrames;
        block = block.subspan(part.size());
    }
}
