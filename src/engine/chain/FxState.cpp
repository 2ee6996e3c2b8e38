/*
 * Carries an effect's settings between a live CFx and a stored state. One way collects them; the
 * other sets them again, after bringing the values to the numbering that the effect uses now. An
 * effect that reports no parameters keeps the whole state in `unread`, and its values come back
 * from there when it is next collected.
 */
#include "engine/chain/FxState.h"

#include <algorithm>
#include <cmath>

#include "engine/chain/CFx.h"

namespace {

bool areAlike(float a, float b) { return std::abs(a - b) <= 1e-6f; }

using Turned = std::map<int, std::string>;

// Matches parameters by their text, not their number: with 3 = "Gain" then and 5 = "Gain" now, a
// value of 0.7 at 3 ends up at 5. Values without a counterpart are dropped. When either map is
// empty there is nothing to match by, and all keep their numbers.
std::map<int, float> renumber(const std::map<int, float>& values, const Turned& then,
                              const Turned& now) {
    if (then.empty() || now.empty()) return values;
    std::map<int, float> moved;
    for (const auto& [index, what] : now) {
        for (const auto& [before, same] : then) {
            if (same == what && values.contains(before)) moved[index] = values.at(before);
        }
    }
    return moved;
}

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
    const bool isRead = fx.GetParameterCount() > 0;
    fx.unread = isRead ? FxState() : *this;
    const FxState whole = in(fx);
    for (const auto& [index, value] : whole.values) fx.SetParameter(index, value);
    for (const auto& [index, value] : whole.values) {  // two knobs may turn the same stage
        // Setting a later knob may have moved an earlier one, so those that now read otherwise are
        // set once more.
        const bool mayShare = isRead && whole.turned.contains(index);
        if (mayShare && fx.GetParameter(index) != value) fx.SetParameter(index, value);
    }
    fx.SetTrim(trim);
    isOn ? fx.ActivateFx() : fx.Deactivate();
}

std::map<int, float> FxState::valuesIn(CFx& fx) const {
    return renumber(values, turned.empty() ? fx.turnedAtFirst : turned, fx.Turned());
}

FxState FxState::in(CFx& fx) const {
    if (descriptor != fx.GetDescriptor() || fx.GetParameterCount() == 0) return *this;
    FxState whole{descriptor, isOn, trim, valuesIn(fx), fx.Turned()};
    // Existing keys are left alone, so a stored value wins over the one in `inPack`.
    whole.values.insert(fx.inPack.begin(), fx.inPack.end());  // where it names none
    return whole;
}

bool FxState::isLike(const FxState& other) const {
    const std::map<int, float> all = renumber(other.values, other.turned, turned);
    return descriptor == other.descriptor && isOn == other.isOn && areAlike(trim, other.trim) &&
           std::ranges::all_of(values, [&](const auto& mine) {
               const auto its = all.find(mine.first);
               return its == all.end() || areAlike(its->second, mine.second);
           });
}
