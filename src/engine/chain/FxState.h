#pragma once

#include <map>
#include <string>

class CFx;
class IFxDescriptor;

/// An effect as presets keep it. What a foot holds down is no part of it: see CFx::StoredParameter.
struct FxState {
    IFxDescriptor* descriptor = nullptr;
    bool isOn = false;
    float trim = 1.0f;
    std::map<int, float> values;             // by the parameter's index; a file may leave some out
    std::map<int, std::string> turned = {};  // see CFx::Turned; older files say nothing

    static FxState of(CFx& fx);
    /// `fx` is of this descriptor, and new or faded out.
    void putInto(CFx& fx) const;
    /// The values by the numbers that their parameters have in `fx`.
    std::map<int, float> valuesIn(CFx& fx) const;
    /// As `fx` would be set; unchanged for another effect, or one whose pack can't be read.
    FxState in(CFx& fx) const;
    /// As far as a preset can tell: to six decimals, and without what only one of them names.
    bool isLike(const FxState& other) const;
};
