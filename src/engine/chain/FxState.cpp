#include "engine/chain/FxState.h"

#include <algorithm>
#include <cmath>

#include "engine/chain/CFx.h"

namespace {

bool areAlike(float a, float b) { return std::abs(a - b) <= 1e-6f; }

}  // namespace

FxState FxState::of(CFx& fx) {
    const int count = fx.GetParameterCount();
    FxState state = count == 0 ? fx.unread : FxState();
    if (count > 0) state.turned = fx.Turned();
    state.descriptor = fx.GetDescriptor();
    state.isOn = fx.active;
    state.trim = fx.Trim();
    for (int i = 0; i < count; ++i) {
        if (fx.HasValue(i)) state.values[i] = fx.StoredParameter(i);
    }
    return state;
}

void FxState::putInto(CFx& fx) const {
    fx.unread = fx.GetParameterCount() == 0 ? *this : FxState();
    std::map<int, float> all = valuesFor(fx.Turned());
    all.insert(fx.inPack.begin(), fx.inPack.end());  // where it names none
    for (const auto& [index, value] : all) fx.SetParameter(index, value);
    fx.SetTrim(trim);
    isOn ? fx.ActivateFx() : fx.Deactivate();
}

std::map<int, float> FxState::valuesFor(const std::map<int, std::string>& turnedNow) const {
    if (turned.empty() || turnedNow.empty()) return values;
    std::map<int, float> moved;
    for (const auto& [index, what] : turnedNow) {
        for (const auto& [then, same] : turned) {
            if (same == what && values.contains(then)) moved[index] = values.at(then);
        }
    }
    return moved;
}

bool FxState::isLike(const FxState& other) const {
    const std::map<int, float> all = other.valuesFor(turned);
    return descriptor == other.descriptor && isOn == other.isOn && areAlike(trim, other.trim) &&
           std::ranges::all_of(values, [&](const auto& mine) {
               const auto its = all.find(mine.first);
               return its == all.end() || areAlike(its->second, mine.second);
           });
}
