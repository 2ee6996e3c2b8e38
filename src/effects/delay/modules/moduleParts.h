#pragma once

#include <span>

#include "dsp/envelopes/Glide.h"
#include "dsp/fades/Fade.h"
#include "dsp/filters/FiltBiquad.h"
#include "effects/delay/lines/saturation.h"

// What the modules of the delay builder, and their kin, are made of.

/// Treble and bass, each 12 dB up or down, for one channel.
class ModuleShelves {
public:
    /// The knobs run from 0 to 1.
    void design(float treble, float bass) noexcept;
    void process(std::span<float> sound) noexcept;

private:
    FiltBiquad m_treble, m_bass;
};

/// The tube of a module, for one way of one channel.
class ModuleDrive {
public:
    void onSampleRateChanged() noexcept { m_tube.onSampleRateChanged(); }
    void clear() noexcept { m_tube.clear(); }
    void setOn(bool on) noexcept { m_on.setOn(on); }
    void setGain(float gain) noexcept { m_gain.set(gain); }

    /// Before each step of kStepFrames.
    void plan() noexcept;
    void process(std::span<float> sound, int at) noexcept;

private:
    TubeStage m_tube;
    Fade m_on;
    Glide m_gain;
};

/// Where a module writes with separated outputs: the left dry and wet sound, then the right ones.
class SeparatedOutputs {
public:
    void setHasSecondBranch(bool has) noexcept { m_hasSecondBranch = has; }
    /// Where nobody hears them, the outputs aren't separated, `wanted` or not.
    void beginBlock(float** outputs, bool wanted) noexcept {
        m_outputs = wanted && m_hasSecondBranch ? outputs : nullptr;
    }
    bool areOn() const noexcept { return m_outputs; }
    /// `part` is where the sound of this side would go if it were not separated.
    void write(std::size_t side, std::span<const float> part, const float* dry,
               const float* wet) const noexcept;

private:
    float** m_outputs = nullptr;
    bool m_hasSecondBranch = true;
};
