#pragma once

#include "effects/circuit/CircuitFx.h"

/// A list whose control may hold a value that it doesn't offer: the last one that it did stays in
/// use.
struct CodedList {
    const char* control = nullptr;
    SwitchTest knows = nullptr;
};

/// A stage of an amplifier or a pedal that players build.
struct BuilderDesign : CircuitDesign {
    /// Texts that depend on more than one control; empty for all others.
    using Text = std::wstring (*)(std::span<const float> values, int control);

    constexpr BuilderDesign(std::span<const ParamRow> params, std::span<const Stage> stages,
                            std::array<CodedList, 2> codedLists = {}, Text ownText = nullptr)
        : CircuitDesign(params, stages), lists(codedLists), text(ownText) {
        for (const CodedList& list : lists) {
            if (list.control && find(list.control) < 0) throw "a stage lacks one of its lists";
        }
    }

    std::array<CodedList, 2> lists;
    Text text;
};

class BuilderFx final : public CircuitFx {
public:
    explicit BuilderFx(const BuilderDesign& design);
    void onSampleRateChanged() override { circuit().onSampleRateChanged(m_heard); }
    std::wstring getParameterText(int32_t index) override;

private:
    void apply(int param, float value) override;
    bool knows(int param, float value) const;

    const BuilderDesign& m_design;
    std::vector<float> m_heard;  // the values, but for those that a list doesn't know
};
