#pragma once

#include <memory>
#include <span>

#include "core/AutoBuffer.h"
#include "dsp/amp/means.h"
#include "dsp/sampleRate.h"
#include "effects/circuit/Stage.h"

/// How many times the rate of the chain stages run at between up() and down().
inline constexpr int32_t kOversampling = 2;

/// The buffers that the signal passes through from stage to stage.
struct CircuitSignal {
    static constexpr int32_t kUsualFrames = 1024;  // longer blocks allocate once

    CircuitSignal() {
        oversampled.reserve(kOversampling * kUsualFrames);
        dry.reserve(kUsualFrames);
    }

    std::span<float> block;
    std::span<float> now;  // the block, or its oversampled form
    AutoBuffer oversampled;
    AutoBuffer dry;
};

/// The base class of a running stage: one filter, gain or waveshaper with its state.
class CircuitStage {
public:
    static std::unique_ptr<CircuitStage> make(const Stage& description, float oversampling);

    explicit CircuitStage(float oversampling = 1.0f) : m_oversampling(oversampling) {}
    virtual ~CircuitStage() = default;
    /// Main thread: what takes long and depends on the rate alone.
    virtual void prepare(const StageNumbers&) {}
    /// The stage's numbers where the controls stand now, and after a change of rate.
    virtual void set(const StageNumbers&) noexcept {}
    /// Before it runs again after a rest: no sound remembered, every glide at its target.
    virtual void clear() noexcept {}
    virtual void run(CircuitSignal& signal) noexcept = 0;

protected:
    float rateHz() const noexcept { return m_oversampling * g_sampleRate; }

    /// Filters and glides take the rate of the chain for theirs. So they are told the frequency
    /// that is heard divided by this, and the seconds times this.
    float m_oversampling;
};

/// A waveshaper, or what is kept beside one. In the oversampled section it can give its mean
/// between two samples (dsp/amp/means.h).
class CurveStage : public CircuitStage {
public:
    using CircuitStage::CircuitStage;
    /// For good, and before the first sound.
    void average() noexcept { m_averages = true; }

protected:
    /// `loop(from, to, out, frames)`: each sample is the curve's mean on the way from one to the
    /// other. Where the stage doesn't average, both are the same.
    template <class Loop>
    void bend(SampleBefore& before, std::span<float> sound, Loop&& loop) const noexcept {
        before.process(sound, [&](const float* in, float* out, int32_t frames) noexcept {
            loop(m_averages ? in - 1 : in, in, out, frames);
        });
    }

    bool m_averages = false;
};
