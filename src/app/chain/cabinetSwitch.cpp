#include "app/chain/cabinetSwitch.h"

#include <algorithm>
#include <ranges>

#include "core/text/numbers.h"
#include "effects/builder/cabinets/ChannelLevel.h"
#include "effects/registry.h"
#include "engine/chain/CFxs.h"
#include "engine/presets/PresetEntry.h"
#include "packs/OlvexModelTable.h"
#include "packs/documents/blockTypes.h"

namespace {

CabinetRole roleOf(const std::string& id) {
    const EffectEntry* entry = findEffect(id);
    return entry ? entry->cabinet : CabinetRole::None;
}

bool isAmp(CFx& fx) { return isAmp(*fx.GetDescriptor()); }

bool hasCabinet(const OlvexBaseModel& pack) {
    const QKCollection& blocks = pack.sigPath().blocks();
    for (std::size_t i = 0; i < blocks.length(); ++i) {
        const auto block = blocks.at(i).as<BlockModel>();
        const bool isCabinet = roleOf(effectKeyOf(block->id(), OlvexType::Amp)) == CabinetRole::Is;
        if (isCabinet && block->getBool("isActive")) return true;
    }
    return false;
}

/// Through this cabinet, a head is so much louder than without any.
float gainOf(CFx* cabinet) {
    constexpr float kAtDefaultLevel = 1.48f;
    constexpr int kLevel = 2;
    if (!cabinet || cabinet->GetName() != "olvex.cab2") return kAtDefaultLevel;
    return kAtDefaultLevel * ChannelLevel::gainAt(cabinet->GetParameter(kLevel));
}

/// Those that an amp can be heard through; none for other effects.
auto cabinetsBehind(FxParts& chain, const FxPart& amp) {
    return chain | std::views::filter([&amp](const FxPart& fx) {
               return amp.isAmp && &fx > &amp && fx.isCabinet;
           });
}

/// The first that is on, else the first; null if there is none.
FxPart* cabinetBehind(FxParts& chain, const FxPart& amp) {
    FxPart* first = nullptr;
    for (FxPart& cabinet : cabinetsBehind(chain, amp)) {
        if (cabinet.isOn) return &cabinet;
        if (!first) first = &cabinet;
    }
    return first;
}

/// Whether the amp is on or off.
bool lacksCabinet(FxParts& chain, const FxPart& amp) {
    const FxPart* const cabinet = cabinetBehind(chain, amp);
    return amp.needsCabinet && !(cabinet && cabinet->isOn);
}

bool hasTooMany(FxParts& chain, const FxPart& amp) {
    const auto on = std::ranges::count_if(cabinetsBehind(chain, amp), &FxPart::isOn);
    return amp.isOn && on > (amp.needsCabinet ? 1 : 0);
}

/// The others go off, and this one, too, if the amp brings its own.
void hearThrough(const FxPart* heard, FxParts& chain, const FxPart& amp) {
    for (FxPart& cabinet : cabinetsBehind(chain, amp)) {
        cabinet.isOn = amp.needsCabinet && &cabinet == heard;
    }
}

/// The one that has just come on, else the one that an amp is heard through.
FxPart* newestBehind(FxParts& chain, const FxPart& amp, const FxParts& before) {
    for (FxPart& cabinet : cabinetsBehind(chain, amp)) {
        const auto old = std::ranges::find(before, cabinet.fx, &FxPart::fx);
        if (cabinet.isOn && !(old != before.end() && old->isOn)) return &cabinet;
    }
    return cabinetBehind(chain, amp);
}

}  // namespace

bool needsCabinet(CFx& fx) {
    const OlvexBaseModel* pack = OlvexModelTable::modelOf(&fx);
    return pack ? isAmp(fx) && !hasCabinet(*pack) : roleOf(fx.GetName()) == CabinetRole::Needs;
}

FxParts partsOf(const CFxs& chain) {
    FxParts parts;
    for (CFx& fx : chain) {
        const bool isCabinet = roleOf(fx.GetName()) == CabinetRole::Is;
        parts.push_back({&fx, isAmp(fx), needsCabinet(fx), isCabinet,
                         gainOf(isCabinet ? &fx : nullptr), fx.active, fx.Trim()});
    }
    return parts;
}

void putInto(const CFxs& chain, const FxParts& parts) {
    for (int i = 0; i < chain.Count(); ++i) {
        const FxPart& part = parts[std::size_t(i)];
        part.isOn ? chain.At(i)->ActivateFx() : chain.At(i)->Deactivate();
        chain.At(i)->SetTrim(part.trim);
    }
}

void keepLoudness(FxParts& chain, const std::function<void()>& edit) {
    FxParts before = chain;
    edit();
    for (FxPart& amp : chain) {
        if (!amp.isAmp) continue;
        const auto was = std::ranges::find(before, amp.fx, &FxPart::fx);
        const bool isKnown = was != before.end();
        if (hasTooMany(chain, amp) && !(isKnown && hasTooMany(before, *was)))
            hearThrough(newestBehind(chain, amp, before), chain, amp);
        const bool lacksOne = lacksCabinet(chain, amp);
        if (isKnown && lacksCabinet(before, *was) == lacksOne) continue;
        // The cabinet itself may be gone.
        const FxPart* const cabinet =
            isKnown ? cabinetBehind(before, *was) : cabinetBehind(chain, amp);
        amp.trim = !lacksOne ? 1.0f : cabinet ? cabinet->gain : gainOf(nullptr);
    }
}

void keepLoudness(const CFxs& chain, const std::function<void()>& edit) {
    FxParts parts = partsOf(chain);
    keepLoudness(parts, [&] {
        edit();
        parts = partsOf(chain);
    });
    putInto(chain, parts);
}

void switchCabinetBehind(CFxs& chain, int place) {
    FxParts parts = partsOf(chain);
    const FxPart& amp = parts[std::size_t(place)];
    hearThrough(cabinetBehind(parts, amp), parts, amp);
    putInto(chain, parts);
}

void switchCabinetBehind(XmlDocument& preset, int place, bool isNeeded) {
    std::vector<XmlElement> entries = presetElements(preset);
    FxParts parts;
    for (const XmlElement& entry : entries) {
        const std::string id = entry.attribute("descriptor").value_or("");
        parts.push_back({.needsCabinet = isNeeded,
                         .isCabinet = roleOf(id) == CabinetRole::Is,
                         .isOn = entry.isTrue("active")});
    }
    FxPart& amp = parts.at(std::size_t(place));
    amp.isAmp = true;
    const FxPart* const cabinet = cabinetBehind(parts, amp);
    hearThrough(cabinet, parts, amp);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].isCabinet) entries[i].set("active", parts[i].isOn ? "true" : "false");
    }
    if (isNeeded && !cabinet)
        entries[std::size_t(place)].set("trim", formatNumber(gainOf(nullptr)));
}

bool isBuiltIn(const CFxs& chain, const CFx& fx) {
    FxParts parts = partsOf(chain);
    return std::ranges::any_of(parts, [&](const FxPart& amp) {
        const auto isIt = [&fx](const FxPart& cabinet) { return cabinet.fx == &fx; };
        return amp.isOn && !amp.needsCabinet &&
               std::ranges::any_of(cabinetsBehind(parts, amp), isIt);
    });
}
