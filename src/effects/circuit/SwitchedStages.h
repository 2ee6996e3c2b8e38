#pragma once

#include <span>
#include <vector>

#include "effects/circuit/CircuitStage.h"

/// Stages that a control switches on and off together (see Stage::when). The sound crossfades from
/// one to the other, so that the switch makes no click; while they are off, the stages rest.
class SwitchedStages : public CircuitStage {
public:
    SwitchedStages(int control, const Condition& condition)
        : m_control(control), m_condition(condition) {
        m_without.reserve(2 * CircuitSignal::kUsualFrames);
    }
    void add(CircuitStage& stage) { m_stages.push_back(&stage); }
    bool follows(int control, const Condition& condition) const noexcept {
        return control == m_control && condition.test == m_condition.test &&
               condition.wanted == m_condition.wanted;
    }

    /// `values` are those of all controls.
    void turn(std::span<const float> values) noexcept {
        m_isOn = m_condition.test(values[m_control]) == m_condition.wanted;
    }
    void clear() noexcept override;
    void run(CircuitSignal& signal) noexcept override;

private:
    void runAll(CircuitSignal& signal) noexcept;

    std::vector<CircuitStage*> m_stages;
    int m_control;
    Condition m_condition;
    bool m_isOn = false;
    bool m_wasHeard = false;
    float m_way = 0.0f;  // of the crossfade: 0 without the stages, 1 with them
    AutoBuffer m_without;
};
