#pragma once

#include <memory>
#include <span>

#include "core/AutoBuffer.h"
#include "effects/amps/AmpDesign.h"

/// The sound on its way through the stages.
struct AmpSignal {
    std::span<float> block;
    std::span<float> now;  // the block, or its oversampled form
    AutoBuffer oversampled;
    AutoBuffer dry;
};

/// A stage at work.
class AmpStage {
public:
    static std::unique_ptr<AmpStage> make(const Stage& description);

    virtual ~AmpStage() = default;
    /// Main thread: what takes long and depends on the rate alone.
    virtual void prepare(const StageNumbers&) {}
    /// The stage's numbers where the controls stand now, and after a change of rate.
    virtual void set(const StageNumbers&) noexcept {}
    virtual void run(AmpSignal& signal) noexcept = 0;
};
