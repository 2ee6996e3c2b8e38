#include "app/chain/cabinetSwitch.h"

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

}  // namespace

bool needsCabinet(CFx& fx) {
    const OlvexBaseModel* pack = OlvexModelTable::modelOf(&fx);
    return pack ? isAmp(fx) && !hasCabinet(*pack) : roleOf(fx.GetName()) == CabinetRole::Needs;
}

CFx* cabinetBehind(const CFxs& chain, int place) {
    for (int i = place + 1; isAmp(*chain.At(place)) && i < chain.Count(); ++i) {
        if (roleOf(chain.At(i)->GetName()) == CabinetRole::Is) return chain.At(i);
    }
    return nullptr;
}

void switchCabinetBehind(CFxs& chain, int place) {
    CFx& amp = *chain.At(place);
    CFx* const cabinet = cabinetBehind(chain, place);
    if (cabinet) needsCabinet(amp) ? cabinet->ActivateFx() : cabinet->Deactivate();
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
    for (int i = 0; i < chain.Count(); ++i) {
        CFx& amp = *chain.At(i);
        if (isAmp(amp) && amp.active && !needsCabinet(amp) && cabinetBehind(chain, i) == &fx) {
            return true;
        }
    }
    return false;
}

CabinetKeeper::Heard CabinetKeeper::heard(const CFxs& chain, int place) {
    CFx& amp = *chain.At(place);
    CFx* const cabinet = cabinetBehind(chain, place);
    const bool isOn = cabinet && cabinet->active;
    if (!amp.active || isOn == needsCabinet(amp)) return {One, gainOf(cabinet)};
    return {isOn ? Two : None, gainOf(cabinet)};
}

CabinetKeeper::CabinetKeeper(const CFxs& chain) : m_chain(chain) {
    for (int i = 0; i < chain.Count(); ++i) {
        if (isAmp(*chain.At(i))) m_before[chain.At(i)] = heard(chain, i);
    }
}

CabinetKeeper::~CabinetKeeper() {
    for (int i = 0; i < m_chain.Count(); ++i) {
        CFx& amp = *m_chain.At(i);
        if (!isAmp(amp)) continue;
        const Heard now = heard(m_chain, i);
        const auto before = m_before.find(&amp);
        const bool isKnown = before != m_before.end();
        if (isKnown && before->second.through == now.through) continue;
        if (now.through == Two) cabinetBehind(m_chain, i)->Deactivate();
        // The cabinet itself may be gone.
        amp.SetTrim(now.through != None ? 1.0f : (isKnown ? before->second : now).gain);
    }
}
