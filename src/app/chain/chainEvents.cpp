#include "app/chain/chainEvents.h"

#include "app/chain/SoundFlowController.h"
#include "core/EventManager.h"
#include "core/formatWide.h"
#include "core/json.h"
#include "dsp/math/toInt.h"

namespace {

std::string categoryOf(CFx& fx) {
    IFxCategory* category = fx.GetDescriptor()->GetCategory();
    return category ? toUtf8(category->GetName()) : "";
}

/// Every effect of the chain for which `is` holds, in order.
template <class Is>
std::vector<CFx*> effectsWhere(const Is& is) {
    std::vector<CFx*> found;
    for (auto* one : soundFlowController().model().Fxs().items()) {
        auto* const fx = static_cast<CFx*>(one);
        if (is(*fx)) found.push_back(fx);
    }
    return found;
}

std::vector<CFx*> effectsIn(const Json::Value& of) {
    const std::string category = stringIn(member(of, "category"));
    return effectsWhere([&](CFx& fx) { return categoryOf(fx) == category; });
}

void setParameter(const Json::Value& id, const Json::Value& index, const Json::Value& value) {
    const std::string wanted = stringIn(id);
    for (CFx* fx : effectsWhere([&](CFx& one) { return one.GetName() == wanted; })) {
        fx->SetParameter(toInt(numberIn(index)), static_cast<float>(numberIn(value)));
    }
}

void toggleSelected(const Json::Value&, const Json::Value&) {
    if (CFx* fx = soundFlowController().selectedFx()) SoundFlowController::toggleFx(*fx);
}
Json::Value isSelectedOn(const Json::Value&) {
    CFx* const fx = soundFlowController().selectedFx();
    return fx && fx->active;
}

void toggleCategory(const Json::Value& fixed, const Json::Value&) {
    for (CFx* fx : effectsIn(fixed)) SoundFlowController::toggleFx(*fx);
}
Json::Value isCategoryOn(const Json::Value& filter) {
    const auto all = effectsIn(filter);
    return !all.empty() && all.front()->active;
}

void setFixedParameter(const Json::Value& fixed, const Json::Value& fired) {
    setParameter(member(fixed, "id"), member(fixed, "paramIndex"), member(fired, "value"));
}
void setAnyParameter(const Json::Value&, const Json::Value& fired) {
    setParameter(member(fired, "FxId"), member(fired, "ParamId"), member(fired, "value"));
}

struct ChainEvent {
    const char* name;
    void (*handler)(const Json::Value& fixed, const Json::Value& fired);
    Json::Value (*getter)(const Json::Value& filter);
};
constexpr ChainEvent kEvents[] = {
    {"SigPath.ToggleSelectedFx", toggleSelected, isSelectedOn},
    {"SigPath.ToggleFx", toggleCategory, isCategoryOn},
    {"SigPath.FxParam", setFixedParameter, nullptr},
    {"SigPath.SetFxParameter", setAnyParameter, nullptr},
};

}  // namespace

void registerChainEvents() {
    for (const auto& [name, handler, getter] : kEvents) {
        EventManager::sharedInstance().addEventHandler(handler, getter, name);
    }
}

void removeChainEvents() {
    for (const ChainEvent& event : kEvents) {
        EventManager::sharedInstance().removeEventHandler(event.name);
    }
}
