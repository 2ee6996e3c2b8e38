#pragma once

#include <span>
#include <vector>

#include "dsp/fades/Crossfade.h"
#include "effects/circuit/CircuitStage.h"

/// Stages that a control switches on and off together (see Stage::when), and those that run in
/// their place (see Stage::unless). The sound crossfades from one to the other; those that are off
/// rest, and start afresh.
class SwitchedStages : public CircuitStage {
public:
    SwitchedStages(int control, SwitchTest test) : m_control(control), m_test(test) {}
    void add(CircuitStage& stage, bool isWanted) { stagesWhen(isWanted).push_back(&stage); }
    bool follows(int control, SwitchTest test) const noexcept {
        return control == m_control && test == m_test;
    }

    /// `values` are those of all controls.
    void turn(std::span<const float> values) noexcept { m_isOn.choose(m_test(values[m_control])); }
    void clear() noexcept override { m_isOn.clear(); }
    void run(CircuitSignal& signal) noexcept override;

private:
    using Stages = std::vector<CircuitStage*>;
    struct Start {
        bool isOver = false;
    };

    Stages& stagesWhen(bool isOn) noexcept { return isOn ? m_on : m_off; }

    Stages m_on;
    Stages m_off;
    int m_control;
    SwitchTest m_test;
    Crossfade<bool, Start> m_isOn;
};
