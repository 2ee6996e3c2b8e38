#pragma once

#include <array>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

#include "effects/circuit/CircuitStage.h"

class Path;
class SwitchedStages;

/// The running signal path of an amplifier or pedal, built from its CircuitDesign. What it sounds
/// like depends on where the controls stand, not on the order in which they got there.
class Circuit {
public:
    /// The stages in `after` always run, behind the others.
    explicit Circuit(const CircuitDesign& design, std::initializer_list<Stage> after = {});
    ~Circuit();

    // `values` are those of all controls.
    void onSampleRateChanged(std::span<const float> values);
    void turn(int control, std::span<const float> values) noexcept;
    void clear() noexcept;
    void run(std::span<float> block) noexcept;

private:
    struct Part {
        Stage design;
        std::array<int, 4> controls;  // that its numbers come from
        std::unique_ptr<CircuitStage> stage;
    };

    void add(const Stage& stage, Path* within = nullptr);
    void addPaths(const Stage& stage, Path* within);
    void keep(const Stage& stage, std::unique_ptr<CircuitStage> atWork, Path* within);
    void append(CircuitStage& stage, const Condition& condition);
    void beginSection(const Stage& section);
    void averageCurves();
    void averageBetween(Part& first, std::span<Part* const> curves, Part& second);
    void turnSwitches(std::span<const float> values) noexcept;

    const CircuitDesign& m_design;
    std::vector<Part> m_parts;
    float m_oversampling = 1.0f;  // of the next stage
    std::vector<std::unique_ptr<SwitchedStages>> m_switches;
    SwitchedStages* m_section = nullptr;  // that the next stage belongs to
    bool m_isSectionWanted = true;        // it runs while its control passes the test
    SwitchedStages* m_latest = nullptr;   // within it, if the last stage there has a condition
    std::vector<CircuitStage*> m_path;    // what runs, in order
    CircuitSignal m_signal;
};
