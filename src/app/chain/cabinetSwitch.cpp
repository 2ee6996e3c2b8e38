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

/// The one that an amp switches; null for other effects.
FxPart* cabinetBehind(FxParts& chain, const FxPart& amp) {
    for (FxPart& fx : chain) {
        if (amp.isAmp && &fx > &amp && fx.isCabinet) return &fx;
    }
    return nullptr;
}

enum Cabinets { None, One, Two };

Cabinets cabinetsOf(FxParts& chain, const FxPart& amp) {
    const FxPart* const cabinet = cabinetBehind(chain, amp);
    const bool isOn = cabinet && cabinet->isOn;
    return !amp.isOn || isOn == amp.needsCabinet ? One : isOn ? Two : None;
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
        const Cabinets through = cabinetsOf(chain, amp);
        const auto was = std::ranges::find(before, amp.fx, &FxPart::fx);
        const bool isKnown = was != before.end();
        if (isKnown && cabinetsOf(before, *was) == through) continue;
        if (through == Two) cabinetBehind(chain, amp)->isOn = false;
        // The cabinet itself may be gone.
        const FxPart* const cabinet =
            isKnown ? cabinetBehind(before, *was) : cabinetBehind(chain, amp);
        amp.trim = through != None ? 1.0f : cabinet ? cabinet->gain : gainOf(nullptr);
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
    if (FxPart* const cabinet = cabinetBehind(parts, amp)) cabinet->isOn = amp.needsCabinet;
    putInto(chain, parts);
}

void switchCabinetBehind(XmlDocument& preset, int place, bool isNeeded) {
    std::vector<XmlElement> entries = presetElements(preset);
    for (XmlElement& entry : entries | std::views::drop(place + 1)) {
        if (roleOf(entry.attribute("descriptor").value_or("")) != CabinetRole::Is) continue;
        entry.set("active", isNeeded ? "true" : "false");
        return;
    }
    if (isNeeded) entries.at(std::size_t(place)).set("trim", formatNumber(gainOf(nullptr)));
}

bool isBuiltIn(const CFxs& chain, const CFx& fx) {
    FxParts parts = partsOf(chain);
    return std::ranges::any_of(parts, [&](const FxPart& amp) {
        const FxPart* const cabinet = cabinetBehind(parts, amp);
        return cabinet && cabinet->fx == &fx && amp.isOn && !amp.needsCabinet;
    });
}
