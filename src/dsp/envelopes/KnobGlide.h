#pragma once

#include <span>

#include "dsp/envelopes/Glide.h"

/// A gain or a frequency that follows a knob, block by block. Until it is first heard it jumps to
/// its target, so that an effect starts as it was set.
class KnobGlide {
public:
    /// `share` of the way in each sample: with 0.01 it arrives within 10 ms.
    KnobGlide(float share) noexcept { m_glide.setShare(share); }
    KnobGlide() noexcept : KnobGlide(0.01f) {}

    void set(float target) noexcept {
        m_wasHeard ? m_glide.setTarget(target) : m_glide.jumpTo(target);
    }

    /// Writes the next steps.
    void fill(std::span<float> steps) noexcept;
    /// Multiplies each sample by the next step.
    void scale(std::span<float> block) noexcept;
    /// The same for `in`, which is added to the block.
    void addTo(std::span<float> block, const float* in) noexcept;

    float value() const noexcept { return m_glide.value(); }
    /// It stands at 0: what it would multiply needn't be computed.
    bool isSilent() noexcept { return hasArrived() && value() == 0.0f; }

private:
    bool hasArrived() noexcept;

    Glide m_glide;
    bool m_wasHeard = false;
};
