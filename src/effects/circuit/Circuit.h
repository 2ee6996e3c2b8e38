#pragma once

#include <array>
#include <initializer_list>
#include <memory>
#include <vector>

#include "effects/circuit/CircuitStage.h"

class Path;

/// The running signal path of an amplifier or pedal, built from its CircuitDesign. What it sounds
/// like depends on where the controls stand, not on the order in which they got there.
class Circuit {
public:
    /// The stages in `after` always run, behind the others.
    explicit Circuit(const CircuitDesign& design, std::initializer_list<Stage> after = {});

    // `values` are those of all controls.
    void onSampleRateChanged(std::span<const float> values);
    void turn(int control, std::span<const float> values) noexcept;
    void reset() noexcept;
    void run(std::span<float> block) noexcept;

private:
    struct Switch {
        int control;  // none: always on
        Condition condition;
    };
    struct Part {
        Stage design;
        std::array<int, 4> controls;  // that its numbers come from
        Switch section;
        Switch own;
        std::unique_ptr<CircuitStage> stage;
        bool isNested;  // another stage runs it
    };

    void add(const Stage& stage, Path* within = nullptr);
    void addPaths(const Stage& stage, Path* within);
    void keep(const Stage& stage, std::unique_ptr<CircuitStage> atWork, bool isNested);
    void choosePath(std::span<const float> values) noexcept;

    const CircuitDesign& m_design;
    Switch m_section = {-1, {}};  // that the next stage belongs to
    std::vector<Part> m_parts;
    std::vector<CircuitStage*> m_path;  // the stages that run now
    CircuitSignal m_signal;
};
