#include "app/chain/pickerOrder.h"

#include <algorithm>
#include <map>

#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/chain/FxDescriptorManager.h"

PickerKey pickerKey(int storeSortKey, Figure figure, const QString& kind, const QString& name) {
    constexpr Figure kFirstWithoutOrder = Figure::Reverb;
    return {storeSortKey, std::min(figure, kFirstWithoutOrder), kind, name};
}

IFxDescriptor* firstBuiltIn(FxDescriptorManager& manager, const std::string& category) {
    FxCategory* const offers = manager.FindCategory(category);
    if (!offers) return nullptr;
    std::map<PickerKey, IFxDescriptor*> sorted;
    for (IFxDescriptor* one : offers->GetDescriptors()) {
        const EffectEntry* const entry = findEffect(toUtf8(one->GetId()));
        if (!entry) continue;
        sorted.emplace(pickerKey(entry->storeSortKey, entry->figure, entry->kind, entry->name),
                       one);
    }
    return sorted.empty() ? nullptr : sorted.begin()->second;
}
