#include "app/chain/cabinetSwitch.h"

#include <algorithm>
#include <ranges>

#include "core/text/numbers.h"
#include "effects/builder/cabinets/MicCabinet.h"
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

/// Of a cabinet, by its faders.
float levelOf(CFx& fx) {
    constexpr float kLeast = 0.1f;  // an amp that plays on without it is never silent
    if (fx.GetName() != "olvex.cab2") return 1.0f;
    std::vector<float> values;
    for (int i = 0; i < fx.GetParameterCount(); ++i) values.push_back(fx.GetParameter(i));
    const float level = MicCabinet::levelOf(values);
    return level > 0.0f ? std::max(level, kLeast) : 1.0f;  // it was only muted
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

/// Through which an amp is heard, on or off; null for one that brings its own.
const FxPart* heardCabinet(FxParts& chain, const FxPart& amp) {
    const FxPart* const cabinet = cabinetBehind(chain, amp);
    return amp.needsCabinet && cabinet && cabinet->isOn ? cabinet : nullptr;
}

/// The player may hear one without its amp.
bool hasTooMany(FxParts& chain, const FxPart& amp) {
    const auto on = std::ranges::count_if(cabinetsBehind(chain, amp), &FxPart::isOn);
    return on > (amp.needsCabinet || !amp.isOn ? 1 : 0);
}

/// All others go off; all, if it is null.
void leaveOnly(const FxPart* heard, FxParts& chain, const FxPart& amp) {
    for (FxPart& cabinet : cabinetsBehind(chain, amp)) cabinet.isOn = &cabinet == heard;
}

FxPart* find(FxParts& chain, const FxPart& fx) {
    const auto found = std::ranges::find(chain, fx.fx, &FxPart::fx);
    return found == chain.end() ? nullptr : &*found;
}

/// What an amp was, or the one whose place it has taken; null if there was none.
const FxPart* formerAmp(FxParts& before, FxParts& chain, const FxPart& amp) {
    if (const FxPart* const same = find(before, amp)) return same;
    const auto gone = std::ranges::find_if(
        before, [&](const FxPart& old) { return old.isAmp && !find(chain, old); });
    return gone == before.end() ? nullptr : &*gone;
}

/// The one that was heard stays on, if there may be any.
void leaveOne(FxParts& chain, const FxPart& amp, FxParts& before, const FxPart* former) {
    if (amp.isOn && !amp.needsCabinet) return leaveOnly(nullptr, chain, amp);
    const FxPart* const heard = former ? cabinetBehind(before, *former) : nullptr;
    const FxPart* const stays = heard ? find(chain, *heard) : nullptr;
    leaveOnly(stays && stays > &amp && stays->isOn ? stays : cabinetBehind(chain, amp), chain, amp);
}

/// A head is so much softer without a cabinet.
float lossOf(const FxPart& amp) { return amp.needsCabinet ? 1.48f : 1.0f; }

/// With which an amp that isn't heard through a cabinet is as loud as the former one was.
float trimAfter(FxParts& before, const FxPart& former, FxParts& chain, const FxPart& amp) {
    const FxPart* const cabinet = heardCabinet(before, former);
    if (!cabinet) return former.trim * (lossOf(amp) / lossOf(former));
    const FxPart* const moved = find(chain, *cabinet);
    const bool stillCounts = moved && moved->isOn;
    return lossOf(amp) * (stillCounts ? 1.0f : cabinet->level);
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
                         isCabinet ? levelOf(fx) : 1.0f, fx.active, fx.Trim()});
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
        const FxPart* const former = formerAmp(before, chain, amp);
        if (hasTooMany(chain, amp) && !(former && hasTooMany(before, *former)))
            leaveOne(chain, amp, before, former);
        const bool isHeardThrough = heardCabinet(chain, amp);
        const bool isAsBefore = former && former->fx == amp.fx &&
                                former->needsCabinet == amp.needsCabinet &&
                                bool(heardCabinet(before, *former)) == isHeardThrough;
        if (isAsBefore) continue;
        amp.trim = isHeardThrough ? 1.0f
                   : former       ? trimAfter(before, *former, chain, amp)
                                  : lossOf(amp);
    }
}

void keepLoudness(const CFxs& chain, const std::function<void()>& edit, const FxParts* before) {
    FxParts parts = before ? *before : partsOf(chain);
    if (before) putInto(chain, parts);
    keepLoudness(parts, [&] {
        edit();
        parts = partsOf(chain);
    });
    putInto(chain, parts);
}

void switchCabinetBehind(CFxs& chain, int place) {
    FxParts parts = partsOf(chain);
    const FxPart& amp = parts[std::size_t(place)];
    leaveOnly(amp.needsCabinet ? cabinetBehind(parts, amp) : nullptr, parts, amp);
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
    leaveOnly(isNeeded ? cabinet : nullptr, parts, amp);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].isCabinet) entries[i].set("active", parts[i].isOn ? "true" : "false");
    }
    if (isNeeded && !cabinet) entries[std::size_t(place)].set("trim", formatNumber(lossOf(amp)));
}

const char* whyOff(const CFxs& chain, const CFx& fx) {
    FxParts parts = partsOf(chain);
    for (const FxPart& amp : parts) {
        for (FxPart& cabinet : cabinetsBehind(parts, amp)) {
            if (cabinet.fx != &fx || cabinet.isOn) continue;
            cabinet.isOn = true;
            if (!hasTooMany(parts, amp)) return "";
            return amp.isOn && !amp.needsCabinet ? "Built into the amp" : "Off while another is on";
        }
    }
    return "";
}
