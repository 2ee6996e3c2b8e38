#pragma once

#include <span>
#include <vector>

#include "effects/circuit/CircuitStage.h"

/// Stages that a control switches on and off together (see Stage::when), and those that run in
/// their place (see Stage::unless). The sound crossfades from one to the other, so that the switch
/// makes no click; those that are off rest.
class SwitchedStages : public CircuitStage {
public:
    SwitchedStages(int control, SwitchTest test) : m_control(control), m_test(test) {
        m_other.reserve(2 * CircuitSignal::kUsualFrames);
    }
    void add(CircuitStage& stage, bool isWanted) { stagesWhen(isWanted).push_back(&stage); }
    bool follows(int control, SwitchTest test) const noexcept {
        return control == m_control && test == m_test;
    }

    /// `values` are those of all controls.
    void turn(std::span<const float> values) noexcept { m_isOn = m_test(values[m_control]); }
    void clear() noexcept override;
    void run(CircuitSignal& signal) noexcept override;

private:
    using Stages = std::vector<CircuitStage*>;

    Stages& stagesWhen(bool isOn) noexcept { return isOn ? m_on : m_off; }

    Stages m_on;
    Stages m_off;
    int m_control;
    SwitchTest m_test;
    bool m_isOn = false;
    bool m_wasHeard = false;
    float m_way = 0.0f;  // of the crossfade: 0 where it is off, 1 where it is on
    AutoBuffer m_other;
};
