#include "app/chain/chainEvents.h"

#include "app/chain/SoundFlowController.h"
#include "core/events/EventManager.h"
#include "core/events/notifications.h"
#include "core/formats/json.h"
#include "core/text/formatWide.h"
#include "dsp/math/toInt.h"
#include "effects/registry.h"

namespace {

/// Every effect of the chain for which `is` holds, in order.
template <class Is>
std::vector<CFx*> effectsWhere(const Is& is) {
    std::vector<CFx*> found;
    for (CFx& fx : soundFlowController().model().Fxs()) {
        if (is(fx)) found.push_back(&fx);
    }
    return found;
}

/// Cabinets are filters, too, but must not go off when the wah comes on.
bool isIn(IFxDescriptor& its, const std::string& category) {
    const EffectEntry* const entry = findEffect(toUtf8(its.GetId()));
    const bool isCabinet = entry && entry->cabinet == CabinetRole::Is;
    return !isCabinet && its.GetCategory() && toUtf8(its.GetCategory()->GetName()) == category;
}

/// What is only being tried in a place goes with the effect that it stands for.
std::vector<CFx*> effectsIn(const Json::Value& of) {
    return effectsWhere([category = stringIn(member(of, "category"))](CFx& fx) {
        return isIn(*soundFlowController().chosen(fx).now.descriptor, category);
    });
}

std::vector<CFx*> effectsNamed(const Json::Value& id) {
    return effectsWhere([wanted = stringIn(id)](CFx& one) { return one.GetName() == wanted; });
}

void setParameter(const std::vector<CFx*>& fxs, const Json::Value& index,
                  const Json::Value& value) {
    if (value.isNull()) return;
    for (CFx* fx : fxs) {
        fx->SetParameter(toInt(numberIn(index)), static_cast<float>(numberIn(value)));
    }
}

float positionIn(const Json::Value& value) {
    return static_cast<float>(std::clamp(numberIn(value), 0.0, 1.0));
}

void moveTreadles(const std::string& kind, const Json::Value& value) {
    if (value.isNull()) return;
    soundFlowController().model().treadles.Move(kind, positionIn(value));
}

/// Of the effect whose panel is open. The next sound doesn't begin there: the pedal may move
/// another effect then, and couldn't bring this one back.
template <const char* kind>
void moveShownTreadle(const Json::Value&, const Json::Value& fired) {
    const Json::Value& value = member(fired, "value");
    CFx* const fx = soundFlowController().selectedFx();
    const auto treadle = fx ? treadleOf(*fx) : std::nullopt;
    if (value.isNull() || !treadle || treadle->kind != kind) return;
    fx->MoveTreadle(treadle->parameter, positionIn(value));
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
    const std::string pedal = stringIn(member(fixed, "treadle"));
    if (!pedal.empty()) return moveTreadles(pedal, member(fired, "value"));
    setParameter(effectsNamed(member(fixed, "id")), member(fixed, "paramIndex"),
                 member(fired, "value"));
}
void setAnyParameter(const Json::Value&, const Json::Value& fired) {
    setParameter(effectsNamed(member(fired, "FxId")), member(fired, "ParamId"),
                 member(fired, "value"));
}

struct ChainEvent {
    const char* name;
    void (*handler)(const Json::Value& fixed, const Json::Value& fired);
    Json::Value (*getter)(const Json::Value& filter);
};
constexpr ChainEvent kChainEvents[] = {
    {"SigPath.ToggleSelectedFx", toggleSelected, isSelectedOn},
    {"SigPath.ToggleFx", toggleCategory, isCategoryOn},
    {"SigPath.FxParam", setFixedParameter, nullptr},
    {"SigPath.SetFxParameter", setAnyParameter, nullptr},
    {"SigPath.Wah.Volume", moveShownTreadle<kWah>, nullptr},
    {"SigPath.VolumePedal.Volume", moveShownTreadle<kVolumePedal>, nullptr},
    {"SigPath.Whammy.Volume", moveShownTreadle<kPitchPedal>, nullptr},
};

}  // namespace

void registerChainEvents() {
    for (const auto& [name, handler, getter] : kChainEvents) {
        EventManager::sharedInstance().addEventHandler(handler, getter, name);
    }
}

void removeChainEvents() {
    for (const ChainEvent& event : kChainEvents) {
        EventManager::sharedInstance().removeEventHandler(event.name);
    }
}

void SoundFlowController::onNotify(const Notification& news) {
    const Json::Value& value = member(news.info, "value");
    if (news.name == "SigPath.ToggleSelectedFx" && toInt(numberIn(value)) == 1) {
        toggleSelected({}, {});
    } else if (news.name == "SigPath.SetFxParameter") {
        std::vector<CFx*> fxs = effectsNamed(member(news.info, "FxId"));
        fxs.resize(std::min<std::size_t>(fxs.size(), 1));
        setParameter(fxs, member(news.info, "ParamId"), value);
    }
}
