#include "engine/chain/FxState.h"

#include <algorithm>
#include <cmath>

#include "engine/chain/CFx.h"

namespace {

bool areAlike(float a, float b) { return std::abs(a - b) <= 1e-6f; }

}  // namespace

FxState FxState::of(CFx& fx) {
    FxState state{fx.GetDescriptor(), fx.active, fx.Trim(), {}};
    const int count = fx.GetParameterCount();
    if (count == 0) state.values = fx.unread;
    for (int i = 0; i < count; ++i) state.values[i] = fx.StoredParameter(i);
    return state;
}

void FxState::putInto(CFx& fx) const {
    fx.unread = fx.GetParameterCount() == 0 ? values : std::map<int, float>();
    for (const auto& [index, value] : values) fx.SetParameter(index, value);
    fx.SetTrim(trim);
    isOn ? fx.ActivateFx() : fx.Deactivate();
}

bool FxState::isLike(const FxState& other) const {
    return descriptor == other.descriptor && isOn == other.isOn && areAlike(trim, other.trim) &&
           std::ranges::all_of(values, [&](const auto& mine) {
               const auto its = other.values.find(mine.first);
               return its == other.values.end() || areAlike(its->second, mine.second);
           });
}
