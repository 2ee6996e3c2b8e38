#pragma once

#include <array>
#include <memory>
#include <vector>

#include "effects/amps/AmpDesign.h"
#include "effects/amps/AmpFx.h"
#include "effects/amps/AmpStage.h"

/// An amplifier, built from its description. What it sounds like depends on where the controls
/// stand, not on the order in which they got there.
class ClassicAmp : public AmpFx {
public:
    explicit ClassicAmp(const AmpDesign& design);
    const AmpDesign& design() const noexcept { return m_design; }
    void onSampleRateChanged() override;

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
        std::unique_ptr<AmpStage> stage;
    };

    void add(const Stage& stage);
    Switch switchOf(const Condition& condition) const;
    bool isOn(const Switch& one) const noexcept;
    bool numbersOf(const Part& part, StageNumbers& numbers) const noexcept;
    void choosePath() noexcept;
    void apply(int param, float value) override;
    void run(std::span<float> block) noexcept override;

    const AmpDesign& m_design;
    Switch m_section = {-1, {}};  // that the next stage belongs to
    std::vector<Part> m_parts;
    std::vector<AmpStage*> m_path;  // the stages that run now
    AmpSignal m_signal;
};
