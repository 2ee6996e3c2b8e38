#include "app/chain/cabinetSwitch.h"

#include <ranges>

#include "effects/registry.h"
#include "engine/chain/CFxs.h"
#include "engine/presets/PresetEntry.h"
#include "packs/OlvexModelTable.h"
#include "packs/documents/blockTypes.h"

namespace {

CabinetRole roleOf(const std::string& id) {
    const EffectEntry* entry = findEffect(id.substr(0, id.find('!')));
    return entry ? entry->cabinet : CabinetRole::None;
}

bool isAmp(CFx& fx) {
    IFxCategory* category = fx.GetDescriptor()->GetCategory();
    return category && category->IsAmpCategory();
}

bool hasCabinet(const OlvexBaseModel& pack) {
    const QKCollection& blocks = pack.sigPath().blocks();
    for (std::size_t i = 0; i < blocks.length(); ++i) {
        const auto block = blocks.at(i).as<BlockModel>();
        const bool isCabinet = roleOf(effectKeyOf(block->id(), OlvexType::Amp)) == CabinetRole::Is;
        if (isCabinet && block->getBool("isActive")) return true;
    }
    return false;
}

}  // namespace

bool needsCabinet(CFx& fx) {
    const OlvexBaseModel* pack = OlvexModelTable::modelOf(&fx);
    return pack ? isAmp(fx) && !hasCabinet(*pack) : roleOf(fx.GetName()) == CabinetRole::Needs;
}

CFx* cabinetBehind(CFxs& chain, int place) {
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
}
