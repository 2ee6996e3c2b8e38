#pragma once

#include <vector>

#include "dsp/envelopes/Glide.h"
#include "effects/circuit/CircuitStage.h"

/// See stage::path. The circuit owns its stages.
class Path : public CircuitStage {
public:
    void add(CircuitStage& stage) { m_stages.push_back(&stage); }
    bool isDirect() const noexcept { return m_stages.empty(); }
    float wantedGain() const noexcept { return m_wantedGain; }

    void set(const StageNumbers& n) noexcept override { m_wantedGain = n[0]; }
    void clear() noexcept override;
    void run(CircuitSignal& signal) noexcept override;

private:
    std::vector<CircuitStage*> m_stages;
    float m_wantedGain = 0.0f;
};

/// See stage::paths. A path that can't be heard rests. When it is wanted again it forgets the old
/// sound and warms up unheard, so that the offsets of its clippers are gone when it fades in.
class Paths : public CircuitStage {
public:
    Paths();
    void add(Path& path) { m_branches.push_back({&path}); }

    void clear() noexcept override;
    void run(CircuitSignal& signal) noexcept override;

private:
    struct Branch {
        Path* path;
        Glide gain = {0.006f};
        bool isAwake = false;
        int32_t warmUpFrames = 0;  // that are left
    };

    void followControls() noexcept;
    void wake(Branch& branch) const noexcept;
    void addToSum(Branch& branch, std::span<const float> input) noexcept;

    std::vector<Branch> m_branches;
    bool m_wasHeard = false;
    CircuitSignal m_signal;  // of the path that is running
    AutoBuffer m_work;
    AutoBuffer m_sum;
};
